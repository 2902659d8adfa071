#include "kivedit/carcass/doors/sliding_door_dialog.h"

#include "kivadd/shell/piece_size.h"
#include "kivadd/shell/texts.h"

#include <QPainter>

namespace {

using SlidingDoor = tagShiftDoorData;

enum SlidingLayoutId { kGapAbove = 1131, kGapBelow = 1132, kShowTexts = 1182 };

struct CShftdorLayDlg : Dialog {
    enum Id { kReference = 1151, kDistance = 1152, kDistanceLabel = 1150 };

    SlidingDoor door;
    double m_Height;
    double m_Dist;

    CShftdorLayDlg(const SlidingDoor& proposed, double height, double distance)
        : Dialog(402, "滑動門尺寸及位置"), door(proposed), m_Height(asShown(height)), m_Dist(distance) {
        const auto size = [this](int id, double& value) { return pieceSize(edit(id, value)); };
        group("尺寸", row(label("寬"), size(1011, door.m_Width)),
              row(label("高"), edit(1003, m_Height).readOnly()), row(label("厚"), size(1004, door.m_Thick)));
        group("位置",
              row(label("定位基准"),
                  choice(kReference, door.m_PosRef,
                         {"左側", "右側", "中間", "中間左", "中間右", "左右對稱兩個", "中間對稱兩個"})
                      .onAnyChange([this] { showReference(); })),
              row(label(kDistanceLabel, "與左側的距離:"), edit(kDistance, m_Dist)),
              row(label("門外側與下板外沿的距離:"), edit(1018, door.m_OffsetFront)));
        buttons(ok("確認"), cancel("取消"), help("CShftdorLayDlg"));
    }

    void showReference() {
        static const QStringList labels{
            "與左側的距離:", "與右側的距離:",    "中間:", "與中間左側的距離:", "與中間右側的距離:",
            "與左側的距離:", "與中間左側的距離:"};
        setText(kDistanceLabel, labels.value(index(kReference)));
        enable(kDistance, index(kReference) != SlidingDoor::Centred);
    }
};

// An opening that is measured in a turned carcass is never quite a round number wide.
double withoutNoise(double size) { return asShown(size, 6); }

QRectF planOf(const SlidingDoor& door) {
    return {door.m_OffsetX, door.m_OffsetFront, door.m_Width, door.m_Thick};
}

} // namespace

double tagShiftDoorData::distance(double openingWidth) const {
    switch (m_PosRef) {
    case Right:
        return openingWidth - m_OffsetX - m_Width;
    case LeftOfMiddle:
        return openingWidth / 2 - m_OffsetX - m_Width;
    case RightOfMiddle:
        return m_OffsetX - openingWidth / 2;
    default:
        return m_OffsetX;
    }
}

void tagShiftDoorData::placeAt(double distance, double openingWidth) {
    const double middle = openingWidth / 2;
    const double byReference[] = {distance, openingWidth - distance - m_Width, middle - m_Width / 2,
                                  middle - distance - m_Width, middle + distance};
    m_OffsetX = byReference[m_PosRef];
}

CShiftDoorDlg::CShiftDoorDlg() : LayoutDialog(177, "滑動門布置") {
    const auto changed = [this] { layoutChanged(); };
    layoutPicture(640, 340, QColor(120, 120, 160));
    row(label("門與上板的間隙"), edit(kGapAbove, m_up).onChange(changed), label("門與下板的間隙"),
        edit(kGapBelow, m_down).onChange(changed),
        check(kShowTexts, "顯示門板信息", m_display).onChange(changed));
    buttons(ok("確認"), cancel("取消"), help("CShiftDoorDlg"));
}

Remembered CShiftDoorDlg::remembered() {
    return {"CShiftDoorDlg", {{"m_down", m_down}, {"m_up", m_up}, {"m_display", m_display}}};
}

LayoutView CShiftDoorDlg::view() const { return {size(kPicture), 25, {m_InnerWidth, m_Depth}}; }

QString CShiftDoorDlg::placeText(const tagShiftDoorData& door) const {
    static const QStringList references{"離左", "離右", "中間", "中左", "中右"};
    const QString distance =
        door.m_PosRef == SlidingDoor::Centred ? QString() : kiv_FtoS(door.distance(m_InnerWidth), 1);
    return references[door.m_PosRef] + distance + ",離下" + kiv_FtoS(door.m_OffsetFront, 1);
}

void CShiftDoorDlg::paint(const LayoutPainter& picture) const {
    const QRectF frame = picture.view.frame();
    for (size_t i = 0; i < m_Doors.size(); ++i)
        picture.part(planOf(m_Doors[i]), int(i) == m_Selected);
    constexpr double kOverhang = 12;
    picture.painter.setPen(QPen(Qt::green, 1, Qt::DashDotLine));
    picture.painter.drawLine(
        QLineF(frame.center().x(), frame.top() - kOverhang, frame.center().x(), frame.bottom() + kOverhang));
    picture.text({frame.center().x(), frame.top()}, "下板", Qt::AlignTop);
    if (!isChecked(kShowTexts))
        return;
    const QString height = kiv_FtoS(m_InnerHeight - number(kGapAbove) - number(kGapBelow), 1);
    for (const SlidingDoor& door : m_Doors) {
        const QRectF box = picture.view.toPixels(planOf(door));
        picture.text({box.center().x(), box.top()},
                     kiv_FtoS(door.m_Width, 1) + 'x' + height + 'x' + kiv_FtoS(door.m_Thick, 1),
                     Qt::AlignBottom);
        picture.text({box.center().x(), box.bottom()}, placeText(door), Qt::AlignTop);
    }
}

int CShiftDoorDlg::partAt(QPointF point) const {
    int door = int(m_Doors.size()) - 1;
    while (door >= 0 && !planOf(m_Doors[door]).contains(point))
        --door;
    return door;
}

std::vector<LayoutDialog::Action> CShiftDoorDlg::actions() {
    const auto allAlike = [this](double SlidingDoor::*value) { return [this, value] { giveToAll(value); }; };
    return {{32792, "布置", Action::NoneSelected, [this] { addDoors(); }},
            {32794, "修改", Action::OneSelected, [this] { modifyDoor(); }},
            {32793, "刪除", Action::OneSelected, [this] { m_Doors.erase(m_Doors.begin() + m_Selected); }},
            {},
            {32798, "全部刪除", Action::NotEmpty, [this] { m_Doors.clear(); }},
            {},
            {32795, "門厚度全同", Action::OneSelected, allAlike(&SlidingDoor::m_Thick)},
            {32796, "門寬度全同", Action::OneSelected, allAlike(&SlidingDoor::m_Width)},
            {32797, "門外側與下板外沿距離全同", Action::OneSelected, allAlike(&SlidingDoor::m_OffsetFront)}};
}

void CShiftDoorDlg::addDoors() {
    const SlidingDoor first{.m_Width = std::floor(withoutNoise(m_InnerWidth / 2))};
    CShftdorLayDlg dialog(m_Doors.empty() ? first : m_Doors.back(), doorHeight(), 0);
    if (dialog.exec() != OK)
        return;
    std::vector<int> references{dialog.door.m_PosRef};
    if (dialog.door.m_PosRef == SlidingDoor::BothSides)
        references = {SlidingDoor::Left, SlidingDoor::Right};
    else if (dialog.door.m_PosRef == SlidingDoor::BothOfMiddle)
        references = {SlidingDoor::LeftOfMiddle, SlidingDoor::RightOfMiddle};
    for (int reference : references) {
        SlidingDoor& door = m_Doors.emplace_back(dialog.door);
        door.m_PosRef = reference;
        door.placeAt(dialog.m_Dist, m_InnerWidth);
    }
}

void CShiftDoorDlg::modifyDoor() {
    SlidingDoor& door = m_Doors[m_Selected];
    CShftdorLayDlg dialog(door, doorHeight(), withoutNoise(door.distance(m_InnerWidth)));
    if (dialog.exec() != OK || dialog.door.m_PosRef >= SlidingDoor::BothSides)
        return;
    door = dialog.door;
    door.placeAt(dialog.m_Dist, m_InnerWidth);
}

// Every door keeps its distance from its reference.
void CShiftDoorDlg::giveToAll(double tagShiftDoorData::*value) {
    const double selected = m_Doors[m_Selected].*value;
    for (SlidingDoor& door : m_Doors) {
        const double distance = door.distance(m_InnerWidth);
        door.*value = selected;
        door.placeAt(distance, m_InnerWidth);
    }
}
