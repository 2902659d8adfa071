/*
 * Lists the kinds of hardware in tables: for each record type its columns in the catalogue, the
 * member that holds each value, and the place it had in an older library file. Small helpers and
 * macros turn a name, a member and an offset into an HwColumn, and KIND joins the columns to a
 * record type. The lists are built once, on first use, and then only read; the find functions
 * return pointers into them. The columns that all kinds share stand apart in commonColumns(), and
 * findColumn searches those before a kind's own.
 */
#include "partvault/catalogue/kinds.h"

#include "kivadd/shell/texts.h"

namespace {

// Turns a member of any record type into a column. Value is deduced from the member, so the table
// needs no types: a double, a bool and a text are all written alike.
template <class Record, class Value>
HwColumn column(const char* name, Value Record::*member, int oldOffset = HwColumn::kNotInOldFile) {
    // The cast makes a member of a derived record look like one of HwCommonData, so that columns
    // of all the record types fit in one list. It compiles only where HwCommonData is a
    // non-virtual base of the record. Such a pointer may be applied only to an object that really
    // has the member: a column of one kind used on a record of another is undefined behaviour.
    return {name, static_cast<Value HwCommonData::*>(member), oldOffset};
}

// A text column also has a limit for its length and, if the old file had it, the width of its
// field there. The handles' 顏色 has the limit 51, the offset 632 and the old width 50.
template <class Record>
HwColumn text(const char* name, QString Record::*member, int longest, int oldOffset = HwColumn::kNotInOldFile,
              int oldWidth = 0) {
    return {name, column(name, member).member, oldOffset, longest, oldWidth};
}

// A text that holds a code from the column's code list. One character of the width is kept back,
// so a width of 32 allows 31 characters. The offset of the following column lies twice the width
// further on: 600 + 2 × 32 = 664 in Degree90Data, and 600 + 2 × 20 = 640 in WheelData.
template <class Record> HwColumn coded(const char* name, QString Record::*member, int oldOffset, int width) {
    return {name, column(name, member).member, oldOffset, width - 1, width, true};
}

// For a yes or no that has no offset to be read from. The oldValue of 1 is a bool's true and takes
// the place of one. The handles' 是否通孔 is the only column made like this.
template <class Record> HwColumn formerlyYes(const char* name, bool Record::*member) {
    return {.name = name, .member = column(name, member).member, .oldValue = 1};
}

// A column of the record R that is called as its member is, and its offset in the old file: one that may be 0
// where a fitting has no such hole, one that it can't do without, and one that may lead either way.
#define SIZE(member, ...) column(#member, &R::member __VA_OPT__(, ) __VA_ARGS__)
// HOLE(d1, 600) becomes column("d1", &R::d1, 600).from(0.1). The member's name is at the same time
// the column's name, so renaming a member here means renaming the column in the catalogue. R has
// to be declared wherever these macros are used; KIND does that for the entries in the table.
#define HOLE(...) SIZE(__VA_ARGS__).from(0.1)
// The low bound lets negative values through, as an offset to the other side needs them.
#define WAY(...) SIZE(__VA_ARGS__).from(-1e9)

// A record type, its old file, and its columns.
#define KIND(Record, ...)                                                                                    \
    [] {                                                                                                     \
        using R = Record;                                                                                    \
        return HwKind{R::kind, __VA_ARGS__};                                                                 \
    }()

// Shared by BiasConnectorData, FourInOneData and BiasAng1Data. A change of an offset, a bound or a
// name here applies to all three, so a column that only one of them needs belongs in that kind's
// own list.
std::vector<HwColumn> eccentricColumns() {
    using R = EccentricSizes;
    // The seven offsets run from 600 to 648 in steps of 8. Only d1, h1 and h2 have the bound of
    // 0.1; the others may be 0.
    return {HOLE(d1, 600), HOLE(h1, 608), SIZE(d2, 616), HOLE(h2, 624),
            SIZE(d3, 632), SIZE(h3, 640), SIZE(of, 648)};
}

// Shared by ScrewData, CapScrewData, WoodScrewData and NailData. CylinderScrewData comes from the
// same old file but has more columns, and so a list of its own.
std::vector<HwColumn> screwColumns() {
    using R = ScrewSizes;
    return {SIZE(d1, 600), SIZE(h1, 608), SIZE(d2, 616)};
}

} // namespace

// The list must not change after it is built: findHardwareKind and findColumn hand out pointers
// into it, which a vector that grows would leave dangling.
const std::vector<HwKind>& hardwareKinds() {
    // Empty braces in second place mean that the kind has no old file, and its columns then have
    // no offsets. A kind with an old file may still have columns without one, such as 擱板孔方向 of
    // ShelfDowelData, which that file can't supply. The five kinds of screw all name ScrewData.lib
    // and differ in the last text of their braces, so that text must stay different for each of
    // them.
    static const std::vector<HwKind> kinds = {
        KIND(BiasConnectorData, {"BiasData.lib", 1072, 656, 664, "偏心件"}, eccentricColumns()),
        KIND(FourInOneData, {"FourInOneData.lib", 1072, 656, 664, "四合一連接件"}, eccentricColumns()),
        KIND(BiasAng1Data, {"BiasAng1Data.lib", 1072, 656, 664, "角度單頭偏心件"}, eccentricColumns()),
        KIND(BiasAng2Data, {"BiasAng2Data.lib", 1096, 680, 688, "角度雙頭偏心件"},
             {HOLE(d1, 600), HOLE(h1, 608), SIZE(of, 616), HOLE(d2, 624), HOLE(h2, 632)}),
        KIND(BiasLine2Data, {"BiasLine2Data.lib", 1056, 640, 648, "直線雙頭偏心件"},
             {HOLE(d1, 600), HOLE(h1, 608), HOLE(d2, 616), HOLE(h2, 624), SIZE(of, 632)}),
        KIND(BiasPzData, {"BiasPzData.lib", 1064, 648, 656, "膨脹銷偏心件"},
             {HOLE(d1, 600), HOLE(h1, 608), SIZE(of1, 616), HOLE(d2, 624), HOLE(h2, 632), SIZE(of, 640)}),
        KIND(Degree90Data, {"Degree90Data.lib", 1144, 728, 736, "梯形直角連接件"},
             {coded("銷數量", &R::pinCount, 600, 32), SIZE(d1, 664), SIZE(h1, 672), SIZE(d2, 680),
              SIZE(h2, 688), SIZE(L1, 696), SIZE(L2, 704), column("兩銷中心距", &R::pinDistance, 712)}),
        KIND(EasyAsmData, {}, {SIZE(d1), SIZE(h1), SIZE(d2), SIZE(h2), SIZE(OF1), SIZE(OF2)}),
        KIND(ScrewData, {"ScrewData.lib", 1064, 648, 656, {}, "自攻螺釘"}, screwColumns()),
        KIND(CapScrewData, {"ScrewData.lib", 1064, 648, 656, {}, "預埋螺母螺釘"}, screwColumns()),
        KIND(WoodScrewData, {"ScrewData.lib", 1064, 648, 656, {}, "木螺釘"}, screwColumns()),
        KIND(NailData, {"ScrewData.lib", 1064, 648, 656, {}, "直釘"}, screwColumns()),
        KIND(CylinderScrewData, {"ScrewData.lib", 1064, 648, 656, {}, "圓柱螺母螺釘"},
             {SIZE(d1, 600), SIZE(h1, 608), SIZE(d2, 616), SIZE(h2, 624), SIZE(d3, 632), SIZE(OF, 640),
              SIZE(L, 624)}),
        KIND(ConnectScrewData, {}, {SIZE(d1)}),
        KIND(EasyScrewData, {}, {SIZE(d1), SIZE(h1), SIZE(d2), SIZE(h2), SIZE(L1), SIZE(L2)}),
        KIND(DowelData, {"DowelData.lib", 1048, 632, 640, "圓榫"},
             {HOLE(d1, 600), HOLE(h1, 608), HOLE(d2, 616), HOLE(h2, 624)}),
        KIND(ShelfDowelData, {"ShelfDowelData.lib", 1072, 656, 664, "擱板銷"},
             {HOLE(d1, 600), HOLE(h1, 608), WAY(of1, 616), column("擱板開孔", &R::drillsShelf, 624),
              column("擱板孔方向", &R::shelfHoleDirection), SIZE(d2, 632), SIZE(h2, 640), WAY(of2, 648)}),
        KIND(HingeData, {"HingeData.lib", 1120, 696, 708},
             {SIZE(d1, 600), SIZE(h1, 608), SIZE(L2, 616), SIZE(L1, 624), SIZE(d2, 632), SIZE(h2, 640),
              SIZE(C, 648), column("開孔12", &R::holes12, 656), SIZE(d3, 664), SIZE(h3, 672), SIZE(l3, 680),
              WAY(of, 688), column("兩邊鉸杯", &R::cupsOnBothSides), column("開方形通孔", &R::squareOpening),
              SIZE(L), SIZE(W), column("開啟角度", &R::openingAngle, 704)}),
        KIND(MthingeData, {"MthingeData.lib", 1032, 616, 624, "玻璃門頭鉸"}, {SIZE(d1, 600), SIZE(h1, 608)}),
        KIND(CStabiloHingeData, {}, {SIZE(L1), SIZE(W1), SIZE(H1), SIZE(L2), SIZE(H2)}),
        KIND(CEverFixData, {}, {SIZE(D1), SIZE(H1), SIZE(D2), SIZE(H2)}),
        KIND(DoorSlideData, {"SlideData.lib", 1032, 616, 624, "滑道"},
             {column("槽寬", &R::grooveWidth, 600), column("槽深度", &R::grooveDepth, 608)}),
        KIND(DoorSlideWheelData, {"SlidewData.lib", 1040, 624, 632, "滑輪"},
             {SIZE(d1, 600), SIZE(h1, 608), SIZE(of, 616)}),
        KIND(DrawerSlideData, {"DrawerSlideData.lib", 1096, 680, 688, "抽屜滑道"},
             {SIZE(d1, 600),
              SIZE(h1, 608),
              column("開孔數", &R::holeCount, 616),
              SIZE(L1, 624),
              SIZE(L2, 632),
              SIZE(L3, 640),
              SIZE(L4, 648),
              SIZE(L5, 656),
              column("滑道長", &R::slideLength, 664),
              column("長度單位", &R::lengthUnit),
              column("安裝方式", &R::mounting, 672),
              SIZE(L),
              column("屜旁板開槽", &R::groovesDrawerSide),
              column("槽寬", &R::grooveWidth),
              column("槽深度", &R::grooveDepth),
              column("屜旁板孔數", &R::drawerSideHoleCount),
              column("通孔", &R::through),
              SIZE(D2),
              SIZE(H2),
              SIZE(L21),
              SIZE(L22),
              SIZE(L23),
              SIZE(L24),
              SIZE(L25)}),
        KIND(HideDrSlideData, {"HideDrSlideData.lib", 1160, 744, 752, "內藏門滑道"},
             {column("滑道長", &R::slideLength, 600), column("長度單位", &R::lengthUnit),
              column("開孔數", &R::holeCount, 608), SIZE(d1, 616), SIZE(h1, 624), SIZE(L1, 632),
              SIZE(L2, 640), SIZE(L3, 648), SIZE(L4, 656), SIZE(L5, 664), SIZE(OF1, 672), SIZE(d2, 680),
              SIZE(h2, 688), SIZE(C, 696), column("開孔12", &R::holes12, 704), SIZE(d3, 712), SIZE(h3, 720),
              SIZE(L, 728), SIZE(of, 736)}),
        KIND(LockData, {"LockData.lib", 1072, 656, 664}, {column("孔徑", &R::holeDiameter, 600)}),
        KIND(OutLetData, {"OutLetData.lib", 1032, 616, 624, "電線盒"},
             {column("孔徑", &R::holeDiameter, 600), column("外部形狀", &R::outerShape, 608)}),
        KIND(ClothesRodHolderData, {"HolderData.lib", 1048, 632, 640, "衣杆托"},
             {column("開孔", &R::drilled, 600), column("孔徑", &R::holeDiameter, 608),
              column("孔深度", &R::holeDepth, 616), column("孔距", &R::holeDistance, 624)}),
        KIND(FURHandleData, {"HandleData.lib", 1144, 624, 732, "拉手"},
             {column("孔徑", &R::holeDiameter, 600), column("孔距", &R::holeDistance, 608),
              column("開孔數量", &R::holeCount, 616), formerlyYes("是否通孔", &R::through),
              column("孔深度", &R::holeDepth), text("顏色", &R::colour, 51, 632, 50)}),
        KIND(WheelData, {"WheelData.lib", 1088, 672, 680, "活動輪"},
             {coded("孔數量", &R::holeCount, 600, 20), column("孔徑", &R::holeDiameter, 640),
              column("孔深度", &R::holeDepth, 648), SIZE(L1, 656), SIZE(L2, 664)}),
        KIND(UnderlayData, {"UnderlayData.lib", 1040, 624, 632, "調節腳墊"},
             {column("開孔", &R::drilled, 600), SIZE(d1, 608), SIZE(h1, 616)}),
        KIND(LampData, {"LampData.lib", 1040, 624, 632, "筒燈"},
             {column("開孔", &R::drilled, 600), column("通孔", &R::through, 604),
              column("孔徑", &R::holeDiameter, 608), column("孔深度", &R::holeDepth, 616)}),
        KIND(ClothesRodData, {"RodData.lib", 1016, 600, 608, "挂衣杆"}, {}),
        KIND(AsseHwData, {}, {}),
        KIND(CCabinFlapData, {},
             {column("孔徑D", &R::holeDiameter), column("孔深H", &R::holeDepth),
              column("孔距L", &R::holeDistance), SIZE(L1), SIZE(L2), column("背板孔高W1", &R::backHoleHeight),
              column("背板孔寬W2", &R::backHoleWidth), column("左右向", &R::hand)}),
        KIND(CCabSuspBracketData, {}, {SIZE(D), SIZE(H)}),
        KIND(CDustProofData, {}, {column("開槽深H", &R::grooveDepth), column("開槽寬W", &R::grooveWidth)}),
        KIND(CCamFittingData, {},
             {SIZE(D1), SIZE(H1), SIZE(D2), SIZE(D3), SIZE(H3), SIZE(L1), SIZE(L2), SIZE(L3),
              column("孔4為通孔", &R::hole4Through), SIZE(D4), SIZE(H4), SIZE(OF)}),
        KIND(CRowLockHardwareData, {},
             {column("鎖孔徑D", &R::lockDiameter), column("扣子開孔數", &R::catchHoleCount), SIZE(D2),
              SIZE(H2), SIZE(L2), column("槽寬", &R::grooveWidth), column("槽深度", &R::grooveDepth)}),
        KIND(CTableBdLinkData, {}, {SIZE(D), SIZE(L1), SIZE(H), SIZE(D2), SIZE(W)}),
        KIND(CBackConnectorData, {},
             {column("孔1為通孔", &R::hole1Through), SIZE(D1), SIZE(H1), SIZE(L1), SIZE(D2), SIZE(H2),
              SIZE(L2), column("孔3的數量", &R::hole3Count), SIZE(D3), SIZE(H3), SIZE(Dist), SIZE(L3)}),
        KIND(CMarionetteHardwareData, {},
             {column("通孔", &R::through), column("孔數", &R::holeCount), column("孔徑", &R::holeDiameter),
              column("孔深度", &R::holeDepth), SIZE(L1), SIZE(L2)}),
        KIND(CFeetHardwareData, {},
             {column("孔數", &R::holeCount), column("孔徑", &R::holeDiameter),
              column("孔深度", &R::holeDepth), SIZE(L1), SIZE(L2), SIZE(L3), SIZE(L4)}),
        KIND(CCabinetFootJointData, {}, {SIZE(D), SIZE(H), SIZE(L)}),
        KIND(CTVSwivelJointData, {},
             {SIZE(D), SIZE(H), SIZE(Lx), WAY(X), WAY(Y), column("開孔數A", &R::holeCountA), SIZE(L1),
              SIZE(L2), SIZE(L3), SIZE(D1), SIZE(H1), SIZE(Ly), WAY(X1), WAY(Y1),
              column("開孔數B", &R::holeCountB), SIZE(L4), SIZE(L5), SIZE(L6)}),
        KIND(CKBSlideJointData, {},
             {column("安裝方式", &R::mounting), column("滑道長(mm)", &R::slideLength), SIZE(D1), SIZE(H1),
              WAY(X1), WAY(Y1), column("開孔數A", &R::holeCountA), SIZE(L1), SIZE(L2), SIZE(L3), SIZE(D2),
              SIZE(H2), WAY(X2), WAY(Y2), column("開孔數B", &R::holeCountB), SIZE(L4), SIZE(L5), SIZE(L6)}),
    };
    return kinds;
}

#undef SIZE
#undef HOLE
#undef WAY
#undef KIND

// Capitals don't matter in the name. The result is null for a name that is no kind, which callers
// have to check; otherwise it points into the static list and mustn't be deleted.
const HwKind* findHardwareKind(const QString& name) {
    for (const HwKind& kind : hardwareKinds()) {
        if (sameText(kind.name, name))
            return &kind;
    }
    return nullptr;
}

// Finds a column by the name of its kind and its own name, or gives null. Since capitals don't
// count, two columns of one kind need names that differ in more than that: DrawerSlideData may
// have d1 beside D2, but a d2 added behind D2 would never be found.
const HwColumn* findColumn(const QString& kind, const QString& name) {
    // What a name that is no kind of hardware has beside the common columns: a quantity of at
    // least 1.
    static const std::vector<HwColumn> attached = {column("數量", &AsseHwData1::quantity).from(1)};
    const HwKind* own = findHardwareKind(kind);
    // The common columns come first, so a kind's own column with the name of one of them would be
    // hidden. For an unknown kind 名稱 and 數量 are found, while d1 gives null.
    for (const std::vector<HwColumn>* columns : {&commonColumns(), own ? &own->columns : &attached}) {
        for (const HwColumn& column : *columns) {
            if (sameText(column.name, name))
                return &column;
        }
    }
    return nullptr;
}

// The first three make up the label by which items are found, and heldToLabelWidth in
// catalogue.cpp takes them by position. New columns therefore belong behind 規格.
const std::vector<HwColumn>& commonColumns() {
    using R = HwCommonData;
    // None of these has an offset in the old file. The numbers are the longest texts: 59 for 名稱,
    // 29 each for 代號 and 規格, 99 for 生產廠家 and 249 for 說明. 價格 and 來源 are given without a limit.
    static const std::vector<HwColumn> columns = {
        text("名稱", &R::name, 59),         text("代號", &R::code, 29), text("規格", &R::specification, 29),
        column("價格", &R::price),          column("來源", &R::source), text("生產廠家", &R::maker, 99),
        text("說明", &R::description, 249),
    };
    return columns;
}
