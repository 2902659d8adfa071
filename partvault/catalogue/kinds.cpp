#include "partvault/catalogue/kinds.h"

#include "kivadd/shell/texts.h"

namespace {

template <class Record, class Value>
HwColumn column(const char* name, Value Record::*member, int oldOffset = HwColumn::kNotInOldFile) {
    return {name, static_cast<Value HwCommonData::*>(member), oldOffset};
}

template <class Record>
HwColumn text(const char* name, QString Record::*member, int longest, int oldOffset = HwColumn::kNotInOldFile,
              int oldWidth = 0) {
    return {name, column(name, member).member, oldOffset, longest, oldWidth};
}

template <class Record> HwColumn coded(const char* name, QString Record::*member, int oldOffset, int width) {
    return {name, column(name, member).member, oldOffset, width - 1, width, true};
}

// A number that stands for one of these, from 0.
HwColumn called(const QStringList& names, HwColumn column) {
    column.names = names;
    return column;
}

template <class Record> HwColumn formerlyYes(const char* name, bool Record::*member) {
    return {.name = name, .member = column(name, member).member, .oldValue = 1};
}

// What a fitting can have, in mm. The widest hole that is drilled for one is the cup of a hinge, and no face
// is deeper than a worktop. 0 means that it has no such hole.
constexpr FieldRange kHole{0.1, 40}, kHoleIfAny{0, 40}, kOpening{0, 600};
constexpr FieldRange kInFace{0.1, 60}, kInFaceIfAny{0, 60}, kInEdge{0.1, 120}, kInEdgeIfAny{0, 200};
constexpr FieldRange kOffset{0, 60}, kEitherWay{-60, 60}, kDistance{0, 3000}, kPlace{-3000, 3000};
constexpr FieldRange kCount{0, 100}, kAngle{0, 360}, kPrice{0};

// A column of the record R that is called as its member is, with what it can be and its offset in the old
// file.
#define SIZE(range, member, ...) column(#member, &R::member __VA_OPT__(, ) __VA_ARGS__).within(range)

// A record type, its old file, and its columns.
#define KIND(Record, ...)                                                                                    \
    [] {                                                                                                     \
        using R = Record;                                                                                    \
        return HwKind{R::kind, __VA_ARGS__};                                                                 \
    }()

std::vector<HwColumn> eccentricColumns() {
    using R = EccentricSizes;
    return {SIZE(kHole, d1, 600),   SIZE(kInFace, h1, 608),    SIZE(kHoleIfAny, d2, 616),
            SIZE(kInEdge, h2, 624), SIZE(kHoleIfAny, d3, 632), SIZE(kInFaceIfAny, h3, 640),
            SIZE(kOffset, of, 648)};
}

std::vector<HwColumn> screwColumns() {
    using R = ScrewSizes;
    return {SIZE(kHoleIfAny, d1, 600), SIZE(kInEdgeIfAny, h1, 608), SIZE(kHoleIfAny, d2, 616)};
}

} // namespace

const std::vector<HwKind>& hardwareKinds() {
    static const std::vector<HwKind> kinds = {
        KIND(BiasConnectorData, {"BiasData.lib", 1072, 656, 664, "偏心件"}, eccentricColumns()),
        KIND(FourInOneData, {"FourInOneData.lib", 1072, 656, 664, "四合一連接件"}, eccentricColumns()),
        KIND(BiasAng1Data, {"BiasAng1Data.lib", 1072, 656, 664, "角度單頭偏心件"}, eccentricColumns()),
        KIND(BiasAng2Data, {"BiasAng2Data.lib", 1096, 680, 688, "角度雙頭偏心件"},
             {SIZE(kHole, d1, 600), SIZE(kInFace, h1, 608), SIZE(kOffset, of, 616), SIZE(kHole, d2, 624),
              SIZE(kInEdge, h2, 632)}),
        KIND(BiasLine2Data, {"BiasLine2Data.lib", 1056, 640, 648, "直線雙頭偏心件"},
             {SIZE(kHole, d1, 600), SIZE(kInFace, h1, 608), SIZE(kHole, d2, 616), SIZE(kInEdge, h2, 624),
              SIZE(kOffset, of, 632)}),
        KIND(BiasPzData, {"BiasPzData.lib", 1064, 648, 656, "膨脹銷偏心件"},
             {SIZE(kHole, d1, 600), SIZE(kInFace, h1, 608), SIZE(kOffset, of1, 616), SIZE(kHole, d2, 624),
              SIZE(kInEdge, h2, 632), SIZE(kOffset, of, 640)}),
        KIND(Degree90Data, {"Degree90Data.lib", 1144, 728, 736, "梯形直角連接件"},
             {coded("銷數量", &R::pinCount, 600, 32), SIZE(kHoleIfAny, d1, 664), SIZE(kInFaceIfAny, h1, 672),
              SIZE(kHoleIfAny, d2, 680), SIZE(kInFaceIfAny, h2, 688), SIZE(kDistance, L1, 696),
              SIZE(kDistance, L2, 704), column("兩銷中心距", &R::pinDistance, 712).within(kDistance)}),
        KIND(EasyAsmData, {},
             {SIZE(kHoleIfAny, d1), SIZE(kInFaceIfAny, h1), SIZE(kHoleIfAny, d2), SIZE(kInFaceIfAny, h2),
              SIZE(kOffset, OF1), SIZE(kOffset, OF2)}),
        KIND(ScrewData, {"ScrewData.lib", 1064, 648, 656, {}, "自攻螺釘"}, screwColumns()),
        KIND(CapScrewData, {"ScrewData.lib", 1064, 648, 656, {}, "預埋螺母螺釘"}, screwColumns()),
        KIND(WoodScrewData, {"ScrewData.lib", 1064, 648, 656, {}, "木螺釘"}, screwColumns()),
        KIND(NailData, {"ScrewData.lib", 1064, 648, 656, {}, "直釘"}, screwColumns()),
        KIND(CylinderScrewData, {"ScrewData.lib", 1064, 648, 656, {}, "圓柱螺母螺釘"},
             {SIZE(kHoleIfAny, d1, 600), SIZE(kInEdgeIfAny, h1, 608), SIZE(kHoleIfAny, d2, 616),
              SIZE(kInEdgeIfAny, h2, 624), SIZE(kHoleIfAny, d3, 632), SIZE(kOffset, OF, 640),
              SIZE(kDistance, L, 624)}),
        KIND(ConnectScrewData, {}, {SIZE(kHoleIfAny, d1)}),
        KIND(EasyScrewData, {},
             {SIZE(kHoleIfAny, d1), SIZE(kInEdgeIfAny, h1), SIZE(kHoleIfAny, d2), SIZE(kInEdgeIfAny, h2),
              SIZE(kDistance, L1), SIZE(kDistance, L2)}),
        KIND(DowelData, {"DowelData.lib", 1048, 632, 640, "圓榫"},
             {SIZE(kHole, d1, 600), SIZE(kInEdge, h1, 608), SIZE(kHole, d2, 616), SIZE(kInFace, h2, 624)}),
        KIND(ShelfDowelData, {"ShelfDowelData.lib", 1072, 656, 664, "擱板銷"},
             {SIZE(kHole, d1, 600), SIZE(kInFace, h1, 608), SIZE(kEitherWay, of1, 616),
              column("擱板開孔", &R::drillsShelf, 624), column("擱板孔方向", &R::shelfHoleDirection),
              SIZE(kHoleIfAny, d2, 632), SIZE(kInEdgeIfAny, h2, 640), SIZE(kEitherWay, of2, 648)}),
        KIND(HingeData, {"HingeData.lib", 1120, 696, 708},
             {SIZE(kHoleIfAny, d1, 600), SIZE(kInFaceIfAny, h1, 608), SIZE(kDistance, L2, 616),
              SIZE(kDistance, L1, 624), SIZE(kHoleIfAny, d2, 632), SIZE(kInFaceIfAny, h2, 640),
              SIZE(kOffset, C, 648), column("開孔12", &R::holes12, 656), SIZE(kHoleIfAny, d3, 664),
              SIZE(kInFaceIfAny, h3, 672), SIZE(kDistance, l3, 680), SIZE(kEitherWay, of, 688),
              column("兩邊鉸杯", &R::cupsOnBothSides), column("開方形通孔", &R::squareOpening),
              SIZE(kDistance, L), SIZE(kDistance, W),
              column("開啟角度", &R::openingAngle, 704).within(kAngle)}),
        KIND(MthingeData, {"MthingeData.lib", 1032, 616, 624, "玻璃門頭鉸"},
             {SIZE(kHoleIfAny, d1, 600), SIZE(kInFaceIfAny, h1, 608)}),
        KIND(CStabiloHingeData, {},
             {SIZE(kDistance, L1), SIZE(kDistance, W1), SIZE(kDistance, H1), SIZE(kDistance, L2),
              SIZE(kDistance, H2)}),
        KIND(CEverFixData, {},
             {SIZE(kHoleIfAny, D1), SIZE(kInFaceIfAny, H1), SIZE(kHoleIfAny, D2), SIZE(kInFaceIfAny, H2)}),
        KIND(DoorSlideData, {"SlideData.lib", 1032, 616, 624, "滑道"},
             {column("槽寬", &R::grooveWidth, 600).within(kOpening),
              column("槽深度", &R::grooveDepth, 608).within(kInFaceIfAny)}),
        KIND(DoorSlideWheelData, {"SlidewData.lib", 1040, 624, 632, "滑輪"},
             {SIZE(kOpening, d1, 600), SIZE(kInFaceIfAny, h1, 608), SIZE(kOffset, of, 616)}),
        KIND(DrawerSlideData, {"DrawerSlideData.lib", 1096, 680, 688, "抽屜滑道"},
             {SIZE(kHoleIfAny, d1, 600),
              SIZE(kInFaceIfAny, h1, 608),
              column("開孔數", &R::holeCount, 616).within(kCount),
              SIZE(kDistance, L1, 624),
              SIZE(kDistance, L2, 632),
              SIZE(kDistance, L3, 640),
              SIZE(kDistance, L4, 648),
              SIZE(kDistance, L5, 656),
              column("滑道長", &R::slideLength, 664).within(kDistance),
              column("長度單位", &R::lengthUnit),
              column("安裝方式", &R::mounting, 672),
              SIZE(kDistance, L),
              column("屜旁板開槽", &R::groovesDrawerSide),
              column("槽寬", &R::grooveWidth).within(kOpening),
              column("槽深度", &R::grooveDepth).within(kInFaceIfAny),
              column("屜旁板孔數", &R::drawerSideHoleCount).within(kCount),
              column("通孔", &R::through),
              SIZE(kHoleIfAny, D2),
              SIZE(kInFaceIfAny, H2),
              SIZE(kDistance, L21),
              SIZE(kDistance, L22),
              SIZE(kDistance, L23),
              SIZE(kDistance, L24),
              SIZE(kDistance, L25)}),
        KIND(HideDrSlideData, {"HideDrSlideData.lib", 1160, 744, 752, "內藏門滑道"},
             {column("滑道長", &R::slideLength, 600).within(kDistance), column("長度單位", &R::lengthUnit),
              column("開孔數", &R::holeCount, 608).within(kCount), SIZE(kHoleIfAny, d1, 616),
              SIZE(kInFaceIfAny, h1, 624), SIZE(kDistance, L1, 632), SIZE(kDistance, L2, 640),
              SIZE(kDistance, L3, 648), SIZE(kDistance, L4, 656), SIZE(kDistance, L5, 664),
              SIZE(kOffset, OF1, 672), SIZE(kHoleIfAny, d2, 680), SIZE(kInFaceIfAny, h2, 688),
              SIZE(kDistance, C, 696), column("開孔12", &R::holes12, 704), SIZE(kHoleIfAny, d3, 712),
              SIZE(kInFaceIfAny, h3, 720), SIZE(kDistance, L, 728), SIZE(kOffset, of, 736)}),
        KIND(LockData, {"LockData.lib", 1072, 656, 664},
             {column("孔徑", &R::holeDiameter, 600).within(kOpening)}),
        KIND(OutLetData, {"OutLetData.lib", 1032, 616, 624, "電線盒"},
             {column("孔徑", &R::holeDiameter, 600).within(kOpening),
              column("外部形狀", &R::outerShape, 608)}),
        KIND(ClothesRodHolderData, {"HolderData.lib", 1048, 632, 640, "衣杆托"},
             {column("開孔", &R::drilled, 600), column("孔徑", &R::holeDiameter, 608).within(kHoleIfAny),
              column("孔深度", &R::holeDepth, 616).within(kInFaceIfAny),
              column("孔距", &R::holeDistance, 624).within(kDistance)}),
        KIND(FURHandleData, {"HandleData.lib", 1144, 624, 732, "拉手"},
             {column("孔徑", &R::holeDiameter, 600).within(kHoleIfAny),
              column("孔距", &R::holeDistance, 608).within(kDistance),
              column("開孔數量", &R::holeCount, 616).within(kCount), formerlyYes("是否通孔", &R::through),
              column("孔深度", &R::holeDepth).within(kInFaceIfAny), text("顏色", &R::colour, 51, 632, 50)}),
        KIND(WheelData, {"WheelData.lib", 1088, 672, 680, "活動輪"},
             {coded("孔數量", &R::holeCount, 600, 20),
              column("孔徑", &R::holeDiameter, 640).within(kHoleIfAny),
              column("孔深度", &R::holeDepth, 648).within(kInFaceIfAny), SIZE(kDistance, L1, 656),
              SIZE(kDistance, L2, 664)}),
        KIND(UnderlayData, {"UnderlayData.lib", 1040, 624, 632, "調節腳墊"},
             {column("開孔", &R::drilled, 600), SIZE(kHoleIfAny, d1, 608), SIZE(kInEdgeIfAny, h1, 616)}),
        KIND(LampData, {"LampData.lib", 1040, 624, 632, "筒燈"},
             {column("開孔", &R::drilled, 600), column("通孔", &R::through, 604),
              column("孔徑", &R::holeDiameter, 608).within(kOpening),
              column("孔深度", &R::holeDepth, 616).within(kOpening)}),
        KIND(ClothesRodData, {"RodData.lib", 1016, 600, 608, "挂衣杆"}, {}),
        KIND(AsseHwData, {}, {}),
        KIND(CCabinFlapData, {},
             {column("孔徑D", &R::holeDiameter).within(kHoleIfAny),
              column("孔深H", &R::holeDepth).within(kInFaceIfAny),
              column("孔距L", &R::holeDistance).within(kDistance), SIZE(kDistance, L1), SIZE(kDistance, L2),
              column("背板孔高W1", &R::backHoleHeight).within(kDistance),
              column("背板孔寬W2", &R::backHoleWidth).within(kDistance), column("左右向", &R::hand)}),
        KIND(CCabSuspBracketData, {}, {SIZE(kHoleIfAny, D), SIZE(kInFaceIfAny, H)}),
        KIND(CDustProofData, {},
             {column("開槽深H", &R::grooveDepth).within(kInFaceIfAny),
              column("開槽寬W", &R::grooveWidth).within(kOpening)}),
        KIND(CCamFittingData, {},
             {SIZE(kHoleIfAny, D1), SIZE(kInFaceIfAny, H1), SIZE(kHoleIfAny, D2), SIZE(kHoleIfAny, D3),
              SIZE(kInFaceIfAny, H3), SIZE(kDistance, L1), SIZE(kDistance, L2), SIZE(kDistance, L3),
              column("孔4為通孔", &R::hole4Through), SIZE(kHoleIfAny, D4), SIZE(kInFaceIfAny, H4),
              SIZE(kOffset, OF)}),
        KIND(CRowLockHardwareData, {},
             {column("鎖孔徑D", &R::lockDiameter).within(kHoleIfAny),
              column("扣子開孔數", &R::catchHoleCount).within(kCount), SIZE(kHoleIfAny, D2),
              SIZE(kInFaceIfAny, H2), SIZE(kDistance, L2), column("槽寬", &R::grooveWidth).within(kOpening),
              column("槽深度", &R::grooveDepth).within(kInFaceIfAny)}),
        KIND(CTableBdLinkData, {},
             {SIZE(kOpening, D), SIZE(kDistance, L1), SIZE(kInFaceIfAny, H), SIZE(kHoleIfAny, D2),
              SIZE(kOpening, W)}),
        KIND(CBackConnectorData, {},
             {column("孔1為通孔", &R::hole1Through), SIZE(kHoleIfAny, D1), SIZE(kInFaceIfAny, H1),
              SIZE(kDistance, L1), SIZE(kHoleIfAny, D2), SIZE(kInFaceIfAny, H2), SIZE(kDistance, L2),
              column("孔3的數量", &R::hole3Count).within(kCount), SIZE(kHoleIfAny, D3),
              SIZE(kInFaceIfAny, H3), SIZE(kDistance, Dist), SIZE(kDistance, L3)}),
        KIND(CMarionetteHardwareData, {},
             {column("通孔", &R::through), column("孔數", &R::holeCount).within(kCount),
              column("孔徑", &R::holeDiameter).within(kHoleIfAny),
              column("孔深度", &R::holeDepth).within(kInFaceIfAny), SIZE(kDistance, L1),
              SIZE(kDistance, L2)}),
        KIND(CFeetHardwareData, {},
             {column("孔數", &R::holeCount).within(kCount),
              column("孔徑", &R::holeDiameter).within(kHoleIfAny),
              column("孔深度", &R::holeDepth).within(kInFaceIfAny), SIZE(kDistance, L1), SIZE(kDistance, L2),
              SIZE(kDistance, L3), SIZE(kDistance, L4)}),
        KIND(CCabinetFootJointData, {}, {SIZE(kOpening, D), SIZE(kInFaceIfAny, H), SIZE(kDistance, L)}),
        KIND(CTVSwivelJointData, {},
             {SIZE(kOpening, D), SIZE(kInFaceIfAny, H), SIZE(kDistance, Lx), SIZE(kPlace, X), SIZE(kPlace, Y),
              column("開孔數A", &R::holeCountA).within(kCount), SIZE(kDistance, L1), SIZE(kDistance, L2),
              SIZE(kDistance, L3), SIZE(kHoleIfAny, D1), SIZE(kInFaceIfAny, H1), SIZE(kDistance, Ly),
              SIZE(kPlace, X1), SIZE(kPlace, Y1), column("開孔數B", &R::holeCountB).within(kCount),
              SIZE(kDistance, L4), SIZE(kDistance, L5), SIZE(kDistance, L6)}),
        KIND(CKBSlideJointData, {},
             {column("安裝方式", &R::mounting), column("滑道長(mm)", &R::slideLength).within(kDistance),
              SIZE(kHoleIfAny, D1), SIZE(kInFaceIfAny, H1), SIZE(kPlace, X1), SIZE(kPlace, Y1),
              column("開孔數A", &R::holeCountA).within(kCount), SIZE(kDistance, L1), SIZE(kDistance, L2),
              SIZE(kDistance, L3), SIZE(kHoleIfAny, D2), SIZE(kInFaceIfAny, H2), SIZE(kPlace, X2),
              SIZE(kPlace, Y2), column("開孔數B", &R::holeCountB).within(kCount), SIZE(kDistance, L4),
              SIZE(kDistance, L5), SIZE(kDistance, L6)}),
    };
    return kinds;
}

#undef SIZE
#undef KIND

const HwKind* findHardwareKind(const QString& name) {
    for (const HwKind& kind : hardwareKinds()) {
        if (sameText(kind.name, name))
            return &kind;
    }
    return nullptr;
}

const HwColumn* findColumn(const QString& kind, const QString& name) {
    static const std::vector<HwColumn> attached = {column("數量", &AsseHwData1::quantity).within({1, 99999})};
    const HwKind* own = findHardwareKind(kind);
    for (const std::vector<HwColumn>* columns : {&commonColumns(), own ? &own->columns : &attached}) {
        for (const HwColumn& column : *columns) {
            if (sameText(column.name, name))
                return &column;
        }
    }
    return nullptr;
}

const std::vector<HwColumn>& commonColumns() {
    using R = HwCommonData;
    static const std::vector<HwColumn> columns = {
        text("名稱", &R::name, 59),
        text("代號", &R::code, 29),
        text("規格", &R::specification, 29),
        column("價格", &R::price).within(kPrice),
        called({"國產", "進口"}, column("來源", &R::source)),
        text("生產廠家", &R::maker, 99),
        text("說明", &R::description, 249),
    };
    return columns;
}

QString cutText(const QString& text, int longest) {
    if (text.size() <= longest)
        return text;
    return text.left(text[longest - 1].isHighSurrogate() ? longest - 1 : longest);
}
