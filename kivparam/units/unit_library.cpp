/*
 * Reads, merges, writes and searches a library of parameter units. One Serialize serves both
 * directions: ReadFile runs it over the bytes of the file, WriteData over an empty archive.
 * ReadFile also keeps a copy of the units it got, and WriteData takes that copy as the common base
 * when it merges this object's units with those the file holds by then. So a merge takes place
 * only in an object that has read before it writes.
 */
#include "kivparam/units/unit_library.h"

#include "kivadd/shell/list_merge.h"
#include "kivadd/shell/messages.h"
#include "kivadd/shell/record_file.h"
#include "kivadd/shell/text_files.h"
#include "kivadd/shell/texts.h"
#include "platform/editor/archive.h"
#include "platform/editor/output.h"
#include "platform/editor/paths.h"
#include "platform/file_bytes.h"

namespace {

const QString kUnitLibraryFile = QStringLiteral("ParamUnitLib.dat");
const QString kUnitLibraryHeader = QStringLiteral("KIV Parameter Unit Library:");
constexpr int kUnitLibraryVersion = 1;

bool findOrWarn(const QString& name, QString& path) {
    const bool found = findInstalledFile(name, path);
    if (!found)
        kiv_CannotFindFile(name);
    return found;
}

} // namespace

bool ParamUnitLib::ReadData() { return ReadFile(kUnitLibraryFile); }

bool ParamUnitLib::ReadFile(const QString& name) {
    // Assumed until the reading has come to its end, so that each early return for a file that
    // can't be found or opened leaves WriteData blocked.
    readingFailed = true;
    QString path;
    if (!findOrWarn(name, path))
        return false;
    const std::optional<QByteArray> content = bytesOfFile(path);
    if (!content) {
        cannotReadFile(name);
        return false;
    }
    if (content->isEmpty()) {
        // An empty file has no units to lose, so it may be written. The base becomes an empty
        // list, which is not the same as having none: WriteData merges only when there is one.
        readingFailed = false;
        unitsAtStart.emplace();
        return false;
    }
    Archive archive(*content);
    Serialize(archive);
    if (!archive.ok())
        units.clear();
    // Bytes that are left over may be units behind a count that is too small. Those before them are sound.
    readingFailed = !archive.ok() || !archive.atEnd();
    unitsAtStart = units;
    if (readingFailed)
        acedAlert("文件格式不對!\n" + name);
    return true;
}

bool ParamUnitLib::WriteData() {
    QString path;
    if (!findOrWarn(kUnitLibraryFile, path))
        return false;
    if (readingFailed) {
        acedAlert("文件 " + path + " 未能完整讀出，為免丟失其中的部件，沒有保存。");
        return false;
    }
    const WritingTurn turn;
    // The merge goes into a copy, so the caller's list doesn't change under it while it saves.
    ParamUnitLib written = *this;
    if (ParamUnitLib now; unitsAtStart && now.ReadFile(path) && !now.readingFailed)
        written.units = mergedList(*unitsAtStart, units, now.units, [](const Param_Unit& unit) {
            return ListEntry{unit.type + ' ' + unit.name, archived(unit)};
        });
    Archive archive;
    written.Serialize(archive);
    if (!writeDataFile(path, archive.content(), true))
        return false;
    // The base is this object's own list and not the merged one. If another window added unit B, B
    // is in neither `units` nor the base, and the next merge sees it as added there. With B in the
    // base it would look deleted here.
    unitsAtStart = units;
    return true;
}

// Units are compared by their archived form, in order, so swapping two of them counts as a change.
// An object that has read nothing is changed as soon as it has a unit.
bool ParamUnitLib::isChanged() const {
    return !std::ranges::equal(units, unitsAtStart.value_or(std::vector<Param_Unit>()), {},
                               archived<Param_Unit>, archived<Param_Unit>);
}

bool ParamUnitLib::GetParamUnitByTypeName(const QString& type, const QString& name, Param_Unit& unit) const {
    for (const Param_Unit& candidate : units) {
        if (sameText(candidate.type, type) && sameText(candidate.name, name)) {
            unit = candidate;
            return true;
        }
    }
    return false;
}

void ParamUnitLib::Serialize(Archive& archive) {
    QString header = kUnitLibraryHeader;
    int version = kUnitLibraryVersion;
    archive(header, version);
    // Can differ only when loading. The failed archive then stops exchangeRecords before its first
    // record.
    if (header != kUnitLibraryHeader)
        archive.fail();
    exchangeList(archive, units, &Param_Unit::Serialize);
}
