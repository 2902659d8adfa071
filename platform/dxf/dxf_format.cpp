#include "platform/dxf/dxf_format.h"

#include "platform/drawing/database.h"
#include "platform/drawing/dimension_variables.h"

#include <bit>
#include <cstring>

// Each step can be undone, so that no single change anywhere gets lost.
static quint64 mixed(quint64 sum, quint64 word) {
    constexpr quint64 odd = 0x9e3779b97f4a7c15;
    return std::rotl((sum ^ word) * odd, 29);
}

void DxfChecksum::add(std::string_view text) {
    while (!text.empty()) {
        if (length % sizeof word == 0 && text.size() >= sizeof word) {
            size_t whole = text.size() / sizeof word * sizeof word;
            for (size_t i = 0; i < whole; i += sizeof word) {
                quint64 next;
                std::memcpy(&next, text.data() + i, sizeof next);
                sum = mixed(sum, next);
            }
            length += whole;
            text.remove_prefix(whole);
            continue;
        }
        word |= quint64(static_cast<unsigned char>(text.front())) << 8 * (length % sizeof word);
        text.remove_prefix(1);
        if (++length % sizeof word == 0)
            sum = mixed(sum, std::exchange(word, 0));
    }
}

std::string DxfChecksum::text() const {
    quint64 all = mixed(mixed(sum, word), length);
    return QByteArray::number(all, 16).rightJustified(digits, '0').toStdString();
}

bool isAsWeWroteIt(std::string_view file) {
    const size_t head = kChecksumComment.size() + DxfChecksum::digits + 1;
    // A mail program may have given it other line ends, which changes nothing.
    const auto withOurLineEnds = [](std::string_view text) {
        return QByteArray(text.data(), qsizetype(text.size())).replace("\r\n", "\n");
    };
    QByteArray converted;
    if (withOurLineEnds(file.substr(0, head)).startsWith(kChecksumComment) && file[3] == '\r') {
        converted = withOurLineEnds(file);
        file = {converted.constData(), size_t(converted.size())};
    }
    if (!file.starts_with(kChecksumComment) || file.size() < head)
        return false;
    DxfChecksum sum;
    sum.add(file.substr(head));
    return file.substr(kChecksumComment.size()).starts_with(sum.text() + '\n');
}

namespace {

constexpr int frozenFlag = 1;

void exchange(DxfFields& f, AcDbLayerTableRecord& e) {
    int flags = e.otherFlags | (e.frozen ? frozenFlag : 0);
    f.subclass("AcDbLayerTableRecord");
    f.text(2, e.name);
    f.integer(70, flags);
    f.integer(62, e.color);
    // A negative colour switches the layer off. Here it is frozen then, so that it can be thawed.
    e.frozen = flags & frozenFlag || e.color < 0;
    e.color = std::abs(std::max(e.color, -255));
    e.otherFlags = flags & ~frozenFlag;
    f.text(6, e.linetype);
    f.integer(290, e.isPrinted, 1);
}

void exchange(DxfFields& f, AcDbLinetypeTableRecord& e) {
    constexpr int alignment = 'A';
    int flags = 0, align = alignment, count = int(e.dashes.size()), plain = 0;
    double total = 0;
    for (double dash : e.dashes)
        total += std::abs(dash);
    f.subclass("AcDbLinetypeTableRecord");
    f.text(2, e.name);
    f.integer(70, flags);
    f.text(3, e.description);
    f.integer(72, align);
    f.integer(73, count);
    f.real(40, total);
    if (!f.isReading()) {
        for (double dash : e.dashes) {
            f.real(49, dash);
            f.integer(74, plain);
        }
        return;
    }
    for (const DxfGroup& group : f.groups()) {
        if (group.code == 49)
            e.dashes.push_back(f.toReal(group));
    }
}

void exchange(DxfFields& f, AcDbTextStyleTableRecord& e) {
    int flags = 0;
    double lastHeight = 2.5;
    f.subclass("AcDbTextStyleTableRecord");
    f.text(2, e.name);
    f.integer(70, flags);
    f.real(40, e.height);
    f.real(41, e.widthFactor);
    f.real(50, e.slant);
    f.integer(71, flags);
    f.real(42, lastHeight);
    f.text(3, e.fontFile);
    f.text(4, e.bigFontFile);
}

void exchange(DxfFields& f, AcDbDimStyleTableRecord& e) {
    int flags = 0;
    f.subclass("AcDbDimStyleTableRecord");
    f.text(2, e.name);
    f.integer(70, flags);
    for (const DimensionVariable& variable : dimensionVariables) {
        QString name = QLatin1String(variable.name);
        if (f.isReading()) {
            for (const DxfGroup& group : f.groups()) {
                if (group.code == variable.code)
                    e.variables[name] = f.toReal(group);
            }
        } else if (e.variables.count(name)) {
            bool isInteger = (variable.code >= 60 && variable.code < 80) || variable.code >= 170;
            double value = e.variables[name];
            int integer = int(value);
            isInteger ? f.integer(variable.code, integer) : f.real(variable.code, value);
        }
    }
    QString style = f.drawing.findRecord<AcDbTextStyleTableRecord>(e.textStyle).handle();
    f.text(340, style, {});
    if (AcDbObjectPointer<AcDbTextStyleTableRecord> found(f.drawing.objectByHandle(style)); found)
        e.textStyle = found->name;
}

void exchange(DxfFields& f, AcDbViewportTableRecord& e) {
    int flags = 0;
    double height = 1000, ratio = 1.5;
    AcGePoint3d corner{1, 1, 0}, none, direction{0, 0, 1};
    f.subclass("AcDbViewportTableRecord");
    f.text(2, e.name);
    f.integer(70, flags);
    for (auto [code, value] : {std::pair(10, &none), {11, &corner}, {12, &none}}) {
        f.real(code, value->x);
        f.real(code + 10, value->y);
    }
    f.point(16, direction);
    f.point(17, none);
    f.real(40, height);
    f.real(41, ratio);
}

template <class T> DxfRecordKind tableKind(const char* table) {
    return {
        &T::GetThisClass, table,
        []() -> std::unique_ptr<AcDbSymbolTableRecord> { return std::make_unique<T>(); },
        [](DxfFields& fields, AcDbSymbolTableRecord& record) { exchange(fields, static_cast<T&>(record)); }};
}

} // namespace

std::span<const DxfRecordKind> dxfRecordKinds() {
    static const DxfRecordKind kinds[] = {
        tableKind<AcDbViewportTableRecord>("VPORT"),    tableKind<AcDbLinetypeTableRecord>("LTYPE"),
        tableKind<AcDbLayerTableRecord>("LAYER"),       tableKind<AcDbTextStyleTableRecord>("STYLE"),
        tableKind<AcDbDimStyleTableRecord>("DIMSTYLE"),
    };
    return kinds;
}
