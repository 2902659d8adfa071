/*
 * Lets the user choose how a specification text is made and moves that choice between the public
 * fields and the controls. Opening unpacks `specs` into the fields of the current mode, switching
 * a radio button only enables or disables controls, and OK reads the controls back, checks them
 * and builds `specs` anew.
 */
#include "kivadd/model/board/specs_dialog.h"

#include "kivadd/shell/texts.h"
#include "platform/dialogs/messages.h"

namespace {

enum SpecsId {
    kTyped = 1002,
    kFirst = 1008,
    kSecond = 1053,
    kThird = 1054,
    kDefault = 1501,
    kExpression = 1506,
    kDirect = 1507
};
const QStringList kLetters = {"L", "W", "H"};

} // namespace

const QStringList CBdSpecsTypeDlg::modeNames{"系統默認 (LxWxH)",
                                             "木紋方向 x 非木紋方向 x 厚(H)",
                                             "非木紋方向 x 木紋方向 x 厚(H)",
                                             "較大 x 較小 x 厚(H)",
                                             "較小 x 較大 x 厚(H)",
                                             "表達式",
                                             "直接輸入"};

CBdSpecsTypeDlg::CBdSpecsTypeDlg() : Dialog(149, "板件規格表示方式") {
    // The ids of the radio buttons run on from 1501 in the order of `modeNames`, so 1504 takes
    // entry 3, the text of LongerFirst.
    const auto way = [this](int id) {
        return radio(id, modeNames[id - kDefault], mode).onChange([this] { showEnabled(); });
    };
    group("規格表示方式", way(kDefault), way(1502), way(1503), way(1504), way(1505),
          row(way(kExpression), choice(kFirst, order[0], kLetters), label("x"),
              choice(kSecond, order[1], kLetters), label("x"), choice(kThird, order[2], kLetters)),
          row(way(kDirect).hidden(), edit(kTyped, typed).hidden()));
    row(label("也可以在系統參數設置中進行總體設置"));
    buttons(ok(), cancel(), help("CBdSpecsTypeDlg"));
}

void CBdSpecsTypeDlg::onInit() {
    if (mode == Expression) {
        QStringList parts;
        kiv_StringDivide(specs, 'x', parts);
        // Only a text of exactly three parts is taken: "WxLxH" gives the order 1, 0, 2. A part
        // that is no known letter leaves its place as it was.
        for (int i = 0; parts.size() == 3 && i < 3; ++i) {
            if (const int letter = int(kLetters.indexOf(parts[i])); letter >= 0)
                order[i] = letter;
        }
    } else if (mode == Direct) {
        typed = specs;
    }
    // The controls must hold the mode before showEnabled asks which button is checked.
    updateData(false);
    showEnabled();
}

void CBdSpecsTypeDlg::showEnabled() {
    for (int id : {kFirst, kSecond, kThird})
        enable(id, isChecked(kExpression));
    enable(kTyped, isChecked(kDirect));
}

void CBdSpecsTypeDlg::onOk() {
    if (!updateData())
        return;
    specs.clear();
    if (mode == Direct) {
        specs = typed.trimmed();
        if (specs.isEmpty())
            return focus(kTyped);
    } else if (mode == Expression) {
        // Three letters without an equal pair name each size once.
        if (order[0] == order[1] || order[1] == order[2] || order[0] == order[2]) {
            messageBox("L/W/H 選擇不能相同!");
            return;
        }
        specs = QStringList{kLetters[order[0]], kLetters[order[1]], kLetters[order[2]]}.join('x');
    }
    endDialog(OK);
}
