#include "kivhardware/schemes/scheme.h"

#include "kivadd/shell/list_merge.h"
#include "kivadd/shell/text_files.h"
#include "kivadd/shell/texts.h"
#include "platform/editor/archive.h"
#include "platform/editor/paths.h"
#include "platform/file_bytes.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr double kRoundingSlack = 1e-6;

template <class Record> void serializeAll(Archive& archive, std::vector<Record>& records) {
    records.resize(archive.count(int(records.size())));
    for (Record& record : records)
        record.Serialize(archive);
}

void serializeFile(Archive& archive, std::vector<CDiposeScheme>& schemes) {
    int version = 1;
    archive(version);
    serializeAll(archive, schemes);
}

// The last parameter fills the room that the other increments leave.
struct Filling {
    QString parameter;
    int shares = 0;
    double fixed = 0;

    bool isBy(const CHardwarePos& position) const {
        return shares > 0 && sameText(position.parameter, parameter);
    }
};

Filling fillingOf(const CDiposeScheme& scheme) {
    const QStringList names = scheme.parameters();
    if (names.isEmpty())
        return {};
    Filling filling{names.last()};
    for (int times = 2; const CHardwarePos& position : scheme.positions) {
        if (sameText(position.parameter, filling.parameter))
            filling.shares += times;
        else
            filling.fixed += times * position.increment;
        times = 1; // only the first increment comes again at the far end
    }
    return filling;
}

} // namespace

void CHardwarePos::Serialize(Archive& archive) {
    archive(kind, label.m_partname, label.m_partno, label.m_styleno, increment, parameter, offset);
    if (!isEccentric())
        kind = FittingKind::Dowel;
    if (!std::isfinite(increment) || !std::isfinite(offset))
        archive.fail();
}

void CDiposeScheme::Serialize(Archive& archive) {
    archive(name);
    serializeAll(archive, positions);
}

const CHardwarePos* CDiposeScheme::first(FittingKind kind) const {
    const auto found = std::ranges::find(positions, kind, &CHardwarePos::kind);
    return found == positions.end() ? nullptr : &*found;
}

void CDiposeScheme::setLabel(FittingKind kind, const tagHwLabel& label) {
    for (CHardwarePos& position : positions)
        if (position.kind == kind)
            position.label = label;
}

void CDiposeScheme::setOffset(double offset) {
    for (CHardwarePos& position : positions)
        position.offset = offset;
}

QStringList CDiposeScheme::parameters() const {
    QStringList names;
    for (const CHardwarePos& position : positions)
        if (!position.parameter.isEmpty() && !names.contains(position.parameter, Qt::CaseInsensitive))
            names << position.parameter;
    return names;
}

double CDiposeScheme::value(const QString& parameter) const {
    for (const CHardwarePos& position : positions)
        if (sameText(position.parameter, parameter))
            return position.increment;
    return 0;
}

void CDiposeScheme::setValue(const QString& parameter, double increment) {
    for (CHardwarePos& position : positions)
        if (sameText(position.parameter, parameter))
            position.increment = increment;
}

double CDiposeScheme::total() const {
    double sum = 0;
    for (const CHardwarePos& position : positions)
        sum += position.increment;
    return sum;
}

int CDiposeScheme::firstOutside(double length) const {
    double sum = 0;
    for (int i = 0; i < std::ssize(positions); i++) {
        sum += positions[i].increment;
        if (sum < -kRoundingSlack || sum > length + kRoundingSlack)
            return i;
    }
    return -1;
}

JointLayout CDiposeScheme::layout(bool fitted) const {
    const Filling filling = fitted ? fillingOf(*this) : Filling();
    JointLayout made;
    RowRule rule(RowRule::Measured, filling.shares, 0, 0, filling.fixed);
    for (const CHardwarePos& position : positions) {
        const double increment = asShown(position.increment);
        if (filling.isBy(position))
            ++rule.number;
        else
            rule.start += increment;
        made.rows.push_back({position.kind, increment, asShown(position.offset), rule});
        (position.isEccentric() ? made.eccentric : made.dowel) = position.label;
    }
    return made;
}

bool FitDisposeSchemeToFace(CDiposeScheme& scheme, double length) {
    const Filling filling = fillingOf(scheme);
    if (filling.shares == 0)
        return true;
    const double room = length - filling.fixed;
    if (room < -kRoundingSlack || !std::isfinite(room)) // the file takes only finite numbers
        return false;
    scheme.setValue(filling.parameter, std::max(room, 0.0) / filling.shares);
    return true;
}

bool ReadDisposeSchemes(const QString& path, std::vector<CDiposeScheme>& schemes) {
    const std::optional<QByteArray> bytes = bytesOfFile(path);
    if (!bytes)
        return false;
    Archive archive(*bytes);
    std::vector<CDiposeScheme> read;
    if (!archive.atEnd())
        serializeFile(archive, read);
    if (!archive.ok() || !archive.atEnd())
        return false;
    schemes = std::move(read);
    return true;
}

bool WriteDisposeSchemes(const QString& file, std::vector<CDiposeScheme> schemes,
                         const std::vector<CDiposeScheme>& atStart) {
    const WritingTurn turn;
    std::vector<CDiposeScheme> theirs;
    if (QString path; findInstalledFile(file, path) && ReadDisposeSchemes(path, theirs))
        schemes = mergedList(atStart, schemes, theirs, [](const CDiposeScheme& scheme) {
            return ListEntry{scheme.name, archived(scheme)};
        });
    Archive archive;
    serializeFile(archive, schemes);
    return writeDataFile(file, archive.content(), true);
}
