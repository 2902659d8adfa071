#include "platform/drawing/cloning.h"
#include "platform/drawing/part_hooks.h"
#include "platform/editor/answers.h"
#include "platform/editor/drawing_commands/drawing_commands.h"
#include "platform/editor/drawing_commands/flat_curves.h"
#include "platform/editor/file_blocks.h"
#include "platform/editor/output.h"
#include "platform/editor/paths.h"
#include "platform/editor/preview.h"
#include "platform/editor/ucs.h"

#include <QFileInfo>

namespace {

std::unique_ptr<AcDbDatabase> readFile(const QString& path) {
    QString message;
    std::unique_ptr<AcDbDatabase> source = AcDbDatabase::read(path, &message);
    if (source)
        tellAboutFile(*source, message);
    else
        failWithFile(message);
    return source;
}

AcDbObjectId blockFromFile(const QString& path) {
    return blockOfFile(path, QFileInfo(path).completeBaseName(), readFile);
}

// A block of the drawing by its name; otherwise the name leads to a drawing file.
AcDbObjectId findBlock(const QString& name) {
    const bool isFile = name.endsWith(".dwg", Qt::CaseInsensitive) ||
                        name.endsWith(".dxf", Qt::CaseInsensitive) || name.contains('/') ||
                        name.contains('\\');
    return isFile ? AcDbObjectId() : drawing().findBlock(name);
}

struct Placement {
    AcGePoint3d position;
    AcGeScale3d scale;
    double angle = 0;
};

// The answers "XYZ" 1 2 3, or 1 2, or Enter for no scaling. A block that is taken apart has one scale for all
// directions.
bool askScale(bool hasOneScale, Placement& place) {
    AcGeScale3d& scale = place.scale;
    acedInitGet(kNoZero, hasOneScale ? "" : "XYZ");
    const PromptResult result =
        acedGetDist(hasOneScale ? "\n比例 <1>:" : "\nX 比例 <1> [XYZ]:", scale.sx, &place.position);
    if (result == RTKWORD) {
        acedInitGet(kNoZero);
        if (!isGiven(acedGetDist("\nX 比例 <1>:", scale.sx, &place.position)))
            return false;
    } else if (!isGiven(result)) {
        return false;
    }
    scale.sy = scale.sx;
    scale.sz = std::abs(scale.sx); // a mirrored block stands on the floor, too
    if (!hasOneScale) {
        acedInitGet(kNoZero);
        if (!isGiven(acedGetDist("\nY 比例 <同 X>:", scale.sy, &place.position)))
            return false;
    }
    if (result != RTKWORD)
        return true;
    acedInitGet(kNoZero);
    return isGiven(acedGetDist("\nZ 比例 <同 X>:", scale.sz, &place.position));
}

bool askPlacement(bool hasOneScale, const std::function<void(const Placement&)>& insert, Placement& place) {
    const Preview plain([&] { insert({}); });
    acedInitGet(kNoEmpty);
    if (plain.askPoint("\n插入點:", place.position) != RTNORM)
        return false;
    {
        const Dragging standing(plain.standingAt(place.position));
        if (!askScale(hasOneScale, place))
            return false;
    }
    const auto& [x, y, z] = place.scale;
    const bool isScaled = x != 1 || y != 1 || z != 1;
    const Preview scaled = isScaled ? Preview([&] { insert({.scale = place.scale}); }) : plain;
    return isGiven(scaled.askAngle("\n旋轉角度 <0>:", place.angle, place.position));
}

std::unique_ptr<AcDbBlockReference> makeReference(AcDbObjectId block, const Placement& place) {
    auto reference = std::make_unique<AcDbBlockReference>(block, ucsToWorld(place.position));
    reference->normal = ucsNormal();
    reference->rotation = place.angle + ucsAngleInPlane();
    reference->scale = place.scale;
    return reference;
}

void tellMissing(size_t count) {
    if (count > 0)
        tell(QString("\n有 %1 個物體不能這樣變換,沒有插入。").arg(count));
}

// Foreign entities can't be moved, so they come along only when they keep their place.
void insertContent(const QString& path, const AcGeMatrix3d& matrix) {
    const std::unique_ptr<AcDbDatabase> source = readFile(path);
    if (!source)
        return;
    tellMissing(source->entities().size() - drawing().insertExploded(*source, matrix).size());
}

// "NAME" shows the block or file as a whole, "*NAME" takes it apart.
void insertNamed(QString name) {
    QString path;
    const bool takeApart = name.startsWith('*');
    name.remove(0, takeApart);
    AcDbObjectId block = findBlock(name);
    if (block.isNull() && !findDrawingFile(name, path)) {
        failWithFile("找不到圖塊或圖形文件:" + name);
        return;
    }
    // Nobody looks for a place for a damaged file.
    DrawingAttempt attempt;
    if (isAnsweredByHand() && !takeApart && block.isNull() && (block = blockFromFile(path)).isNull())
        return;
    const auto insert = [&](const Placement& place) {
        if (takeApart && block.isNull())
            return insertContent(path, makeReference({}, place)->blockTransform());
        const AcDbObjectId source = block.isNull() ? blockFromFile(path) : block;
        if (source.isNull())
            return;
        auto reference = makeReference(source, place);
        if (takeApart) {
            size_t missing = 0;
            appendPieces(drawing(), *reference, &missing);
            return tellMissing(missing);
        }
        reference->addAttributes();
        drawing().append(std::move(reference));
    };
    if (Placement place; askPlacement(takeApart, insert, place)) {
        insert(place);
        if (const auto repair = partHooks().repair)
            repair();
        attempt.keep();
    }
}

// The drawing's own blocks, too, and "*NAME".
void insertTyped() {
    if (QString name; acedGetString("\n圖塊名稱:", name) == RTNORM)
        insertNamed(name);
}

void insertBlock() {
    if (!isAnsweredByHand())
        insertTyped();
    else if (QString file; chooseDrawingToOpen(file, "插入圖形"))
        insertNamed(file);
}

// Writes entities to a file of their own and takes them out of this drawing.
void writeBlock() {
    QString file, name;
    if (isAnsweredByHand()) {
        file = "圖塊";
        if (!chooseDrawingToSave(file, "寫出圖塊:選取的物體會移到這個文件中"))
            return;
        acutPrintf("\n選取的物體寫出後會從圖形中移出。");
    } else if (acedGetString("\n文件名稱:", file) != RTNORM) {
        return;
    }
    file = nativePath(withExtension(file));
    // Scripts and commands aren't asked; one that expects the question may answer it.
    acedInitGet(0, "Yes");
    PromptResult result = acedGetString("\n圖塊名稱 <選擇物體>:", name);
    if (result == RTKWORD)
        result = acedGetString("\n圖塊名稱 <選擇物體>:", name);
    if (!isGiven(result))
        return;
    AcGePoint3d base;
    AcDbObjectIdArray entities;
    const AcDbObjectId block = name.isEmpty() ? AcDbObjectId() : drawing().findBlock(name);
    if (AcDbObjectPointer<AcDbBlockTableRecord> record(block); record) {
        entities = record->entities();
        base = record->origin;
    } else if (!name.isEmpty()) {
        reportFault("\n找不到圖塊:" + name);
        return;
    } else if (!askPoint("\n插入基點:", base) || !askEntities(entities)) {
        return;
    } else {
        base = ucsToWorld(base);
    }
    if (!saveDrawing(*drawing().wblock(entities, base), file))
        return;
    for (AcDbObjectId id : block.isNull() ? entities : AcDbObjectIdArray())
        drawing().erase(id);
}

void purgeBlocks() {
    QString kind, names;
    bool verify;
    acedInitGet(kNoEmpty, "Blocks");
    if (acedGetKword("\n清除未使用的 [圖塊(B)]:", kind) != RTNORM ||
        !isGiven(acedGetString("\n名稱 <*>:", names)) ||
        !askYesNo("\n逐一確認? [是(Y)/否(N)] <N>:", false, verify))
        return;
    drawing().purgeBlocks(false);
}

} // namespace

std::vector<Command> blockCommands() {
    return {{{}, "INSERT", insertBlock},
            {{}, "-INSERT", insertTyped, {{}, "按名稱插入圖塊"}},
            {{}, "WBLOCK", writeBlock},
            {{}, "PURGE", purgeBlocks}};
}
