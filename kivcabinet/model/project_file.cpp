// How the projects stand in their file. Each function serves for reading and for writing.

#include "kivcabinet/model/project_file.h"

#include "kivadd/shell/list_merge.h"
#include "kivadd/shell/record_file.h"
#include "kivadd/shell/text_files.h"
#include "kivadd/shell/texts.h"
#include "kivcabinet/model/project_runs.h"
#include "kivcabinet/model/run_geometry.h"
#include "platform/editor/archive.h"
#include "platform/editor/output.h"
#include "platform/editor/paths.h"
#include "platform/file_bytes.h"

#include <cmath>

namespace {

const QString kFirstHeader = "***櫥柜數據記錄文件***"; // no version follows it
const QString kVersionedHeader = "***櫥柜數據記錄文件V2on***";

// Any other number is the version between these two.
enum FileVersion : int { CellsOfFixedSize = 1, WithProducts = 3 };

// Bytes that were overwritten may be no number at all, and the modeller never ends on those.
void exchangeSizes(Archive& archive, auto&... sizes) {
    archive(sizes...);
    if (!(std::isfinite(sizes) && ...))
        archive.fail();
}

void exchangeAccessory(tagCabAsseData& accessory, Archive& archive) {
    for (QString& text : accessory.texts)
        archive(text);
    archive(accessory.quantity);
}

void exchangeCell(CabinetCell& cell, Archive& archive, int version) {
    archive(cell.topStyle, cell.kind, cell.reserved, cell.doorStyle, cell.doorSide);
    exchangeSizes(archive, cell.width, cell.depth, cell.height);
    archive(cell.elevation, cell.drawing);
    archive(cell.segment, cell.origin, cell.widthPoint, cell.depthPoint, cell.shift, cell.model);
    if (version == WithProducts)
        archive(cell.productCode);
    archive(cell.priceFactor, cell.unitName, cell.unitType);
    exchangeList(archive, cell.parameters, exchangeParameter);
    if (version == WithProducts)
        exchangeList(archive, cell.accessories, exchangeAccessory);
}

// As it lay in memory: 1064 bytes.
void exchangeFixedCell(CabinetCell& cell, Archive& archive) {
    archive(cell.topStyle, cell.kind, cell.reserved);
    archive.padding(4);
    exchangeSizes(archive, cell.width, cell.depth, cell.height);
    archive(cell.elevation, cell.segment);
    archive.padding(4);
    archive(cell.origin, cell.widthPoint, cell.depthPoint);
    archive.textField(cell.drawing, 256);
    archive(cell.doorStyle, cell.doorSide, cell.shift);
    archive.textField(cell.model, 200);
    archive(cell.priceFactor);
}

void exchangeCorner(tagKitchenCabinetCorner& corner, Archive& archive) {
    archive(corner.kind);
    archive.padding(4);
    archive(corner.width);
}

void exchangeDetails(CabBoardDetail& d, Archive& archive) {
    exchangeSizes(archive, d.dingban, d.pangban, d.diban, d.menban, d.beiban, d.wangban, d.jiegouban,
                  d.anzhuangban);
    exchangeSizes(archive, d.jgbWidth, d.beibanIn, d.tjbToG, d.swbHeight, d.tjbIndent, d.DoorMargin,
                  d.SpaceInSegs);
    for (double& value : d.reserved)
        archive(value);
}

void exchangeHeights(GroundKitchenCabinet& run, Archive& archive) {
    exchangeSizes(archive, run.footHeight, run.topOverhang, run.worktopLength);
}

void exchangeHeights(WallKitchenCabinet& run, Archive& archive) { exchangeSizes(archive, run.topElevation); }

// All who work on a run count on this.
bool fitsItsOutline(const KitchenCabinet& run) {
    const auto segments = std::ssize(run.outline) - 1;
    return std::ssize(run.depths) == segments && std::ssize(run.corners) == segments - 1 &&
           std::ranges::all_of(run.cells, [&](const CabinetCell& cell) {
               return cell.segment >= 0 && cell.segment < segments;
           });
}

template <class Run> void exchangeRuns(std::vector<Run>& runs, Archive& archive, int version) {
    const auto exchangeShortList = [&](auto& list, auto exchange) {
        exchangeRecords(archive, list, archive.shortCount(int(list.size()), 1), exchange);
    };
    exchangeList(archive, runs, [&](Run& run, Archive&) {
        archive(run.projectName, run.name, run.kind);
        exchangeList(archive, run.outline,
                     [&](AcGePoint3d& p, Archive&) { exchangeSizes(archive, p.x, p.y, p.z); });
        exchangeList(archive, run.depths, [&](double& depth, Archive&) { exchangeSizes(archive, depth); });
        if (version == CellsOfFixedSize)
            exchangeShortList(run.cells, exchangeFixedCell);
        else
            exchangeList(archive, run.cells,
                         [&](CabinetCell& cell, Archive&) { exchangeCell(cell, archive, version); });
        exchangeShortList(run.corners, exchangeCorner);
        exchangeDetails(run.details, archive);
        exchangeHeights(run, archive);
        if (run.kind != Run().kind || !fitsItsOutline(run))
            archive.fail();
    });
}

void Serialize(KitchenCabinetSet& set, Archive& archive) {
    QString header = kVersionedHeader;
    int version = WithProducts;
    archive(header);
    if (sameText(header, kFirstHeader))
        version = CellsOfFixedSize;
    else if (sameText(header, kVersionedHeader))
        archive(version);
    else
        archive.fail();
    archive(set.reserved, set.pricing, set.worktopPrice, set.groundPrice, set.wallPrice);
    archive(set.worktopMaterial, set.worktopSpecification);
    exchangeRuns(set.groundRuns, archive, version);
    exchangeRuns(set.wallRuns, archive, version);
}

template <class Run> ListEntry entryOf(const Run& run) {
    Archive archive;
    std::vector<Run> alone{run};
    exchangeRuns(alone, archive, WithProducts);
    return {run.projectName + ' ' + run.name, archive.content(), Qt::CaseSensitive};
}

// Two customers may have one name, and so may two rows of a kitchen. What another window has begun since the
// start keeps it.
void nameApart(const QString& what, QString& name, const QStringList& atStart, const QStringList& theirs) {
    const QString wanted = name;
    if (atStart.contains(wanted))
        return;
    for (int number = 2; theirs.contains(name); ++number)
        name = QString("%1(%2)").arg(wanted).arg(number);
    if (name != wanted)
        tell(QString("另一個視窗也新建了%1 \"%2\", 這裡的改名為 \"%3\".").arg(what, wanted, name));
}

QStringList namesOfRows(const KitchenCabinetSet& set, const KitchenCabinet& like) {
    QStringList names;
    for (RunPlace place : runsOfProject(set, like.projectName)) {
        if (place.kind == like.kind)
            names << runAt(set, place).name;
    }
    return names;
}

// Both windows may have given one row the same new name. Then the user is asked whose changes stay.
bool hasRow(const KitchenCabinetSet& set, const KitchenCabinet& run) {
    return std::ranges::any_of(runsOfProject(set, run.projectName), [&](RunPlace place) {
        const KitchenCabinet& other = runAt(set, place);
        return other.name == run.name && !identityOf(run).isEmpty() && identityOf(other) == identityOf(run);
    });
}

void nameNewRunsApart(KitchenCabinetSet& mine, const KitchenCabinetSet& atStart,
                      const KitchenCabinetSet& theirs) {
    const QStringList before = projectNames(atStart), now = projectNames(theirs);
    for (RunPlace place : allRuns(mine)) {
        withRun(mine, place, [&](KitchenCabinet& run) {
            nameApart("項目", run.projectName, before, now);
            if (!hasRow(theirs, run))
                nameApart("櫥柜", run.name, namesOfRows(atStart, run), namesOfRows(theirs, run));
        });
    }
}

// What a set says of all projects.
KitchenCabinetSet termsOf(KitchenCabinetSet set) {
    set.groundRuns.clear();
    set.wallRuns.clear();
    return set;
}

} // namespace

void JoinKitchenProjects(const QString& path, const KitchenCabinetSet& atStart, KitchenCabinetSet& set) {
    KitchenCabinetSet theirs = atStart;
    if (!LoadKitchenProjects(path, theirs) || theirs == atStart)
        return;
    nameNewRunsApart(set, atStart, theirs);
    KitchenCabinetSet joined = termsOf(set) == termsOf(atStart) ? theirs : set;
    joined.groundRuns =
        mergedList(atStart.groundRuns, set.groundRuns, theirs.groundRuns, entryOf<GroundKitchenCabinet>);
    joined.wallRuns =
        mergedList(atStart.wallRuns, set.wallRuns, theirs.wallRuns, entryOf<WallKitchenCabinet>);
    set = std::move(joined);
}

bool LoadKitchenProjects(const QString& path, KitchenCabinetSet& set) {
    QString found;
    if (!findInstalledFile(path, found))
        return true;
    const std::optional<QByteArray> content = bytesOfFile(found);
    if (!content) {
        cannotReadFile(path);
        return false;
    }
    if (content->isEmpty())
        return true;
    Archive archive(*content);
    KitchenCabinetSet read;
    Serialize(read, archive);
    // Bytes that are left over may be runs behind a count that is too small.
    if (!archive.ok() || !archive.atEnd()) {
        acedAlert("文件\"" + path + "\"無效");
        return false;
    }
    std::ranges::for_each(read.groundRuns, keepRoomAtCorners);
    std::ranges::for_each(read.wallRuns, keepRoomAtCorners);
    set = std::move(read);
    return true;
}

bool SaveKitchenProjects(const QString& path, KitchenCabinetSet set) {
    Archive archive;
    Serialize(set, archive);
    // A single run that couldn't be read again would lock all others in.
    if (!archive.ok()) {
        acedAlert("無法生成文件 " + path);
        return false;
    }
    // One that a crash has emptied mustn't take the place of the last projects as well.
    if (const std::optional<QByteArray> old = bytesOfFile(path); old && !old->isEmpty())
        writeDataFile(path + ".bak", *old, false);
    return writeDataFile(path, archive.content(), true);
}
