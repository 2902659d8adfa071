/*
 * Makes a block of the working drawing from the "2d" layer of a library file and marks it with the
 * file's place in the library. The mark tells on a later call whether a block of that name came
 * from the same drawing. blockOfFile() gets the reduced drawing through readPlanForm().
 */
#include "kivoffice/placing/plan_blocks.h"

#include "kivadd/shell/texts.h"
#include "kivoffice/database/product_database.h"
#include "platform/drawing/database.h"
#include "platform/editor/file_blocks.h"

namespace {

// A plan block remembers the library drawing that it was made from.
const QString kPlanSource = "KIV_PLAN_SOURCE";

bool wasMadeFrom(AcDbObjectId block, const QString& place) {
    const ResbufList list = AcDbObjectPointer<AcDbBlockTableRecord>(block)->xData(kPlanSource);
    XDataReader reader(list);
    // The list begins with the application's name; the place follows it. A block without the mark
    // fails here and counts as foreign.
    reader.skip();
    return reader.text() == place && reader.ok();
}

// Null when the file has no plan form.
std::unique_ptr<AcDbDatabase> readPlanForm(const QString& path) {
    const std::unique_ptr<AcDbDatabase> whole = AcDbDatabase::read(path);
    if (!whole)
        return nullptr;
    AcDbObjectIdArray plan = whole->entities();
    std::erase_if(
        plan, [](AcDbObjectId id) { return !sameText(AcDbObjectPointer<AcDbEntity>(id)->layer(), "2d"); });
    // The file's own base point is kept, so the plan form lands where the whole drawing would.
    const AcGePoint3d base = AcDbObjectPointer<AcDbBlockTableRecord>(whole->modelSpace())->origin;
    return plan.empty() ? nullptr : whole->wblock(plan, base);
}

} // namespace

bool Make2dBlockFromLibDwg(const QString& drawingPath, QString& blockName) {
    if (!kiv_ExtractBlknameFromPathName(drawingPath, blockName))
        return false;
    blockName.prepend("Kiv2d_");
    AcDbDatabase& drawing = AcDbDatabase::working();
    const QString place = libraryPlaceOf(drawingPath);
    // Two folders can hold files of the same name. The place tells them apart, and a foreign block
    // is left untouched.
    if (const AcDbObjectId known = drawing.findBlock(blockName);
        !known.isNull() && !wasMadeFrom(known, place))
        return false;
    const AcDbObjectPointer<AcDbBlockTableRecord> block(blockOfFile(drawingPath, blockName, readPlanForm),
                                                        AcDb::kForWrite);
    if (!block)
        return false;
    // Must come before setXData(), which needs the name registered in this drawing.
    drawing.registerApplication(kPlanSource);
    block->setXData({{XCode::Application, kPlanSource}, {XCode::Text, place}});
    blockName = block->name;
    return true;
}
