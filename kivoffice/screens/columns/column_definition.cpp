// "FsColoumDef" makes a column, and its drawing file, of what the user has modelled.

#include "kivadd/model/part_selection.h"
#include "kivadd/shell/drawing/command_bracket.h"
#include "kivadd/shell/drawing/entity_helpers.h"
#include "kivadd/shell/messages.h"
#include "kivadd/shell/small_dialogs.h"
#include "kivoffice/screens/columns/column.h"
#include "kivoffice/screens/styles/screen_styles.h"
#include "platform/drawing/database.h"
#include "platform/editor/commands.h"
#include "platform/editor/output.h"
#include "platform/editor/prompts.h"
#include "widgets/diagram.h"

#include <map>

namespace {

// Asks for the style and type of the new column. Both are chosen as texts; the command turns the
// type's text back into an FsClmType.
struct CFsColoumDefDlg : Dialog {
    static constexpr int kStyle = 1006, kType = 1131, kPicture = 1162;

    QString style;
    QString type = kiv_GetFsClmStr(FsClmType::Straight);

    CFsColoumDefDlg() : Dialog(540, "屏風柱的定義") {
        row(label("屏風款式:"), choice(kStyle, style));
        row(label("柱樣式:"), choice(kType, type, columnTypeTexts()).onAnyChange([this] { showFamily(); }));
        row(picture(kPicture, 320, 260));
        buttons(ok(), cancel(), help("CFsColoumDefDlg"));
    }

    void onInit() override {
        setRows(kStyle, singleUnitStyles());
        setIndex(kStyle, 0);
    }

    void showFamily() {
        static const std::map<ColumnFamily, int> pictures = {
            {ColumnFamily::End, 582},     {ColumnFamily::Straight, 578}, {ColumnFamily::L, 583},
            {ColumnFamily::AngledL, 580}, {ColumnFamily::T, 581},        {ColumnFamily::Star, 584},
            {ColumnFamily::Cross, 579}};
        // Types of one family share a picture, so the text is reduced to its type and then to its
        // family. A family without an entry leaves the picture as it was.
        const auto found = pictures.find(familyOf(kiv_GetFsClmType(text(kType))));
        if (found == pictures.end())
            return;
        setPixmap(kPicture, diagram(QString(":/kivoffice/%1.svg").arg(found->second)));
        describe(kPicture, QString::number(found->second));
    }
};

// Only the plan counts, and a snap easily takes a corner straight above the point.
bool askSocket(const QString& numeral, ColumnSocket& socket) {
    AcGePoint3d point, direction;
    if (acedGetPoint(QString("\n第%1塊屏風裝配點: ").arg(numeral), point) != RTNORM)
        return false;
    // Asks again until the direction differs from the point in plan; any answer other than a point
    // ends the loop and gives up this socket.
    while (acedGetPoint(QString("\n第%1塊屏風裝配方向點: ").arg(numeral), direction, &point) == RTNORM) {
        // Leaving out z makes it 0. A point at (100, 200, 0) and a direction snapped at (100, 200,
        // 750) both become (100, 200, 0), which the next test refuses, since no angle could be had
        // from them.
        socket = {{point.x, point.y}, {direction.x, direction.y}};
        if (!socket.direction.isEqualTo(socket.point, {1e-6, 1e-6}))
            return true;
        tell("\n方向點必須在裝配點的旁邊。");
    }
    return false;
}

// Any screen but the last may be left out.
bool askSockets(FsColoum& column) {
    static const QStringList numerals = {"一", "二", "三", "四"};
    bool given = false;
    // The list has four numerals, so screensJoinedBy mustn't exceed 4 without a longer list.
    for (const QString& numeral : numerals.first(screensJoinedBy(column.type))) {
        ColumnSocket socket;
        given = askSocket(numeral, socket);
        // A screen left out makes no gap: if the second of three is skipped, the third screen's
        // socket becomes socket 2.
        if (given)
            column.sockets.push_back(socket);
    }
    // `given` holds the answer for the last screen alone, so leaving that one out abandons the
    // definition.
    return given;
}

bool askHeight(FsColoum& column, double& foot) {
    AcGePoint3d lowest, highest;
    if (acedGetPoint("\n選取柱的最低點: ", lowest) != RTNORM ||
        acedGetPoint("\n選取柱的最高點: ", highest) != RTNORM)
        return false;
    // Points at z 50 and z 1250 give a foot of 50 and a height of 1200. takeIntoColumn later
    // lowers the entities by the foot.
    foot = lowest.z;
    column.height = highest.z - lowest.z;
    if (column.height <= 0)
        acedAlert("柱的最高點必須高于最低點!");
    return column.height > 0;
}

// The entities become the column's block, standing on the floor and taking the column's colour.
bool takeIntoColumn(const AcDbObjectIdArray& entities, double foot, FsColoum& column) {
    // Each return before keep() gives up the changes made below, the erased originals included.
    DrawingAttempt attempt;
    AcDbDatabase& drawing = AcDbDatabase::working();
    // The shift is purely vertical, so the sockets, which were asked for in plan, still fit the
    // moved entities.
    kiv_TransformArray(entities, AcGeMatrix3d::translation({0, 0, -foot}));
    // Colour by block lets the parts show the colour of the reference, which ModifyColoum sets
    // when the column is placed.
    for (AcDbObjectId entity : entities)
        kiv_SetObjColor(entity, AcDb::kByBlock);
    const AcDbObjectId block = drawing.addBlock("*U");
    // Fewer copies than entities means that the block is incomplete. The copying has to come
    // before the loop that erases the originals.
    const bool isWhole = drawing.deepClone(entities, block).size() == entities.size();
    for (AcDbObjectId entity : entities)
        drawing.erase(entity);
    auto reference = std::make_unique<AcDbBlockReference>(block);
    reference->setLayer("0");
    AppendBlockAttributes(block, *reference);
    // The reference needs its id before SetColoumXdata can write the items to it; type, style,
    // sockets and height must be filled in by then.
    column.SetId(drawing.append(std::move(reference)));
    if (!isWhole || !column.SetColoumXdata()) {
        reportFault("\n無法生成 " + column.name);
        return false;
    }
    attempt.keep();
    return true;
}

} // namespace

void cmd_FsColoumDef() {
    const CCadCommandStart start;
    AcDbObjectIdArray entities;
    CFsColoumDefDlg dialog;
    if (!kiv_ssgetPart(entities, Kiv::ssgetType::Any, false, "\n選擇屏風連接柱: ") ||
        dialog.exec() != Dialog::OK)
        return;
    // The factories see the full style name, while the stored one is cut to the width that
    // exchange() gives it.
    const std::unique_ptr<FsColoum> column = CreateColoumPart(dialog.style);
    column->type = kiv_GetFsClmType(dialog.type);
    column->style = dialog.style.left(kStyleNameWidth);
    double foot = 0;
    // The questions come first and the drawing is changed last, so a cancelled prompt leaves the
    // user's entities untouched.
    if (!askSockets(*column) || !askHeight(*column, foot) || !takeIntoColumn(entities, foot, *column))
        return;
    // Once it is in its file, it leaves the drawing.
    if (QString file; kiv_GetDwgFileName("選擇或輸入新屏風柱文件名", true, file))
        acedCommand("WBLOCK", {file, "Y", "", AcGePoint3d(), column->id, ""});
}

// Hands a part over to another class, which a module may have for its own columns.
void cmd_ColoumClass() {
    constexpr size_t kClassItem = 4;
    AcDbObjectId picked;
    if (acedEntSel("\nselect coloum:", picked) != RTNORM)
        return;
    ResbufList list = AcDbObjectPointer<AcDbEntity>(picked)->xData("KIV_FURPART");
    QString className;
    // The length is tested before the dialog opens, so an entity without a class item ends the
    // command unasked, and the index below exists.
    if (list.size() <= kClassItem || !kiv_ShowEditDlg("屏風柱類名", "柱類名:", className) ||
        className.trimmed().isEmpty())
        return;
    list[kClassItem] = {XCode::Text, className.trimmed().toUpper()};
    // The entity opened for reading above was closed at the end of its statement, so it can be
    // opened for writing here.
    AcDbObjectPointer<AcDbEntity>(picked, AcDb::kForWrite)->setXData(list);
}
