/*
 * Asks for the size and place of one strip, or for a number of strips spread evenly. The place is
 * a distance from one of two opposite boards, the middle or an even spread, and the controls for
 * these are enabled to suit each other. After OK strips() turns the answer into positions from the
 * left or the lower board, so the caller need not know from which side the distance was given.
 */
#include "kivedit/carcass/backs/strip_dialog.h"

#include "kivadd/shell/piece_size.h"
#include "kivadd/shell/texts.h"
#include "kivedit/carcass/steps/builder_dialog.h"

namespace StripId {
enum {
    Width = 1011,
    Height = 1003,
    NearSide = 1174,
    FarSide = 1173,
    DistanceLabel = 1177,
    Distance = 1176,
    Centred = 1031,
    Even = 1178,
    Count = 1019
};
}

constexpr int kMostStrips = 1000; // a slip of the finger must not use up the memory

// The offered position counts from the left or the lower board, which agrees with fromFarSide
// starting at 0.
CBackBeltDlg::CBackBeltDlg(const tagBackBeltData& offered, double span, bool editing)
    : Dialog(409, offered.vertical ? "背板加強條(豎向)" : "背板加強條(橫向)"), strip(offered), span(span),
      editing(editing), distance(offered.position) {
    const bool vertical = strip.vertical;
    const auto reference = [this](int id, const QString& text) {
        return radio(id, text, fromFarSide).onChange([this] { changeReference(); });
    };
    const auto placement = [this](int id, const QString& text, bool& value) {
        return check(id, text, value).onChange([this] { showPlacement(); });
    };
    columns(picture(1162, editPicture(vertical ? 411 : 412)),
            column(group("尺寸", row(label("寬(&L)"), edit(StripId::Width, strip.L)),
                         row(label("高(&W)"), edit(StripId::Height, strip.W)),
                         row(label("厚(&H)"), pieceSize(edit(1004, strip.H)))),
                   group("位置",
                         row(label("基准:"), reference(StripId::NearSide, vertical ? "左板" : "下板"),
                             reference(StripId::FarSide, vertical ? "右板" : "上板")),
                         row(label(StripId::DistanceLabel, distanceCaption(false)),
                             edit(StripId::Distance, distance),
                             placement(StripId::Centred, "居中 (&M)", centred)),
                         row(label("均布數量:"), edit(StripId::Count, count).range(0, kMostStrips),
                             placement(StripId::Even, "均布 (&A)", even)),
                         row(label("相對左板縮進(&S):"), edit(1018, strip.setIn)))));
    label(1180, (vertical ? "參考數據: 左右板內間距=" : "參考數據: 上下板內間距=") + fixedText(span, 1));
    buttons(ok("確認"), cancel(), help("CBackBeltDlg"));
}

void CBackBeltDlg::onInit() {
    // A strip spans the opening from board to board, so its size in that direction is given.
    enable(strip.vertical ? StripId::Height : StripId::Width, false);
    // Editing gives back exactly one strip, on which the layout relies when it takes the first of
    // the result.
    enable(StripId::Count, !editing);
    showPlacement();
}

QString CBackBeltDlg::distanceCaption(bool far) const {
    if (strip.vertical)
        return far ? "與右板距離" : "與左板距離";
    return far ? "與上板距離" : "與下板距離";
}

// The strip stays where it is.
void CBackBeltDlg::changeReference() {
    const QString caption = distanceCaption(isChecked(StripId::FarSide));
    // The caption tells from which side the distance in the field counts. If it already fits the
    // chosen side, converting again would move the strip.
    if (text(StripId::DistanceLabel) == caption)
        return;
    setText(StripId::DistanceLabel, caption);
    const double breadth = number(strip.vertical ? StripId::Width : StripId::Height);
    // With a span of 600, a breadth of 60 and a distance of 100 this gives 440, and the way back
    // gives 100 again. The breadth is read from its field, as it may have been changed since the
    // dialog opened.
    setNumber(StripId::Distance, span - breadth - number(StripId::Distance));
}

// Centring and spreading shut each other out, and both need no distance.
void CBackBeltDlg::showPlacement() {
    const bool inMiddle = isChecked(StripId::Centred), spread = isChecked(StripId::Even);
    for (int id : {StripId::NearSide, StripId::FarSide, StripId::Distance})
        enable(id, !inMiddle && !spread);
    enable(StripId::Centred, !spread);
    enable(StripId::Even, !inMiddle && !editing);
}

std::vector<tagBackBeltData> CBackBeltDlg::strips() const {
    const double breadth = strip.breadth();
    std::vector<tagBackBeltData> placed;
    // The strips differ from each other in position alone.
    const auto placeAt = [&](double position) { placed.emplace_back(strip).position = position; };
    if (even) {
        // Two strips of 60 in a span of 600 leave gaps of (600 - 120) / 3 = 160, so they lie at
        // 160 and 380, with 160 left after the second. A count of 0 gives no strips.
        const double gap = (span - count * breadth) / (count + 1.0);
        for (int i = 0; i < count; ++i)
            placeAt(gap * (i + 1) + breadth * i);
    } else if (centred) {
        placeAt((span - breadth) / 2);
    } else {
        // The reverse of the conversion above: 100 from the far side is position 440.
        placeAt(fromFarSide ? span - distance - breadth : distance);
    }
    return placed;
}
