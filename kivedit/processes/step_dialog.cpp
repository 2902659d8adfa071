/*
 * Edits a copy of one step together with its place among the others. The constructor takes the
 * size text apart into three allowances or a given size, showType and enableSizeInputs open the
 * inputs that suit the type and the size form, and onOk puts the texts together again. The caller
 * uses step and position after OK.
 */
#include "kivedit/processes/step_dialog.h"

#include "kivadd/shell/list_editing.h"
#include "kivadd/shell/texts.h"
#include "platform/dialogs/messages.h"

namespace {

enum {
    kStandardButton = 1538,
    kStandardName = 1537,
    kSizeForm = 1485,
    kGivenSize = 1260,
    kStepMaterial = 1014,
    kCondition = 1009
};
constexpr int kAllowanceEdits[] = {1574, 1032, 1575};

void explainSizeForms() {
    messageBox("1: <標准工序> 指系統能自動識別，由系統自動生成工藝數據的工序\n"
               "\n2: <人造板淨尺寸> 指人造板還沒有封邊時的精截尺寸\n"
               "\n3: <人造板毛料尺寸> 指人造板還沒有封邊時的毛料尺寸\n"
               "\n4: <封邊后的毛料尺寸> 指人造板封邊后還未進行精截的毛料尺寸\n"
               "\n5: <規格尺寸> 指板的成品尺寸\n"
               "\n6: <公式尺寸> 要求用戶以公式的形式給定尺寸 (L+?)x(W+?)x(H+?)\n"
               "\n7: <直接給定尺寸> 要求用戶直接輸入本工序的工藝尺寸，可以為空\n",
               Buttons::Ok, Icon::None);
}

} // namespace

CProcessModeDataDLg::CProcessModeDataDLg(const tagOneProcData& given, int place, int positions)
    : Dialog(739, "一道工序的數據"), step(given), position(place),
      type(given.isStandard() ? Standard : Custom) {
    // allowances() gives three numbers or none, so the array can't overflow, and a formula that
    // can't be read leaves zeros.
    if (step.form() == SizeForm::Formula)
        std::ranges::copy(step.allowances(), allowances);
    else
        givenSize = step.size;
    QStringList numbers;
    // The user sees numbers from 1, while position counts from 0.
    for (int number = 1; number <= positions; number++)
        numbers << QString::number(number);
    const auto allowance = [this](int i, const char* name) {
        return edit(kAllowanceEdits[i], allowances[i]).name(name).width(50);
    };

    row(radio(kStandardButton, "標准工序 (&S)", type).onChange([this] { showType(); }),
        radio(1539, "自定義工序 (&F)", type).onChange([this] { showType(); }));
    row(label("工序號 (&N) :"), choice(1540, position, numbers));
    row(label("工序名稱 (&A) :"), edit(1139, step.name));
    row(label("對應標准工序名:"), choice(kStandardName, {kCutting}));
    row(label("工藝尺寸形式 (&Y) :"), choice(kSizeForm).onChange([this] { enableSizeInputs(); }));
    row(label("尺寸 (&D) :"), edit(kGivenSize, givenSize));
    row(label(""), row(label("( 長 +"), allowance(0, "長"), label(" )x (寬+"), allowance(1, "寬"),
                       label(")x(厚+"), allowance(2, "厚"), label(")")));
    row(label("材料 (&M) :"), edit(kStepMaterial, step.material));
    row(label("工藝要求 (&E) :"), edit(1006, step.requirement));
    row(label("本工序存在的條件:"), choice(kCondition, stepConditionNames()));
    buttons(button(1011, "說明(&C)...", explainSizeForms), ok("確認"), cancel(), help("CProcessModeDataDLg"));
}

void CProcessModeDataDLg::onInit() {
    setIndex(kStandardName, 0);
    // An unknown condition, as in a new step, is -1 and becomes Always.
    setIndex(kCondition, std::max(int(step.needs()), 0));
    // Must come before the step's own form is set, because showType fills that list anew and
    // chooses Formula. A new step has no form and keeps this choice.
    showType();
    if (type == Custom && step.form() != SizeForm::Unknown)
        setIndex(kSizeForm, int(step.form()));
    enableSizeInputs();
}

void CProcessModeDataDLg::showType() {
    const bool standard = isChecked(kStandardButton);
    enable(kStandardName, standard);
    for (const int control : {kSizeForm, kCondition, kStepMaterial})
        enable(control, !standard);
    // The one entry for a standard step isn't among the size form names, so enableSizeInputs finds
    // no form and closes both the given size and the allowances.
    setRows(kSizeForm, standard ? QStringList{"自動計算"} : sizeFormNames());
    setIndex(kSizeForm, standard ? 0 : int(SizeForm::Formula));
    if (standard)
        setIndex(kCondition, int(StepCondition::Always));
    enableSizeInputs();
}

void CProcessModeDataDLg::enableSizeInputs() {
    // Goes by the text and not by the index, since index 0 of the standard step's list would pass
    // for Net.
    const auto form = SizeForm(sizeFormNames().indexOf(text(kSizeForm)));
    enable(kGivenSize, form == SizeForm::Given);
    for (const int control : kAllowanceEdits)
        enable(control, form == SizeForm::Formula);
}

void CProcessModeDataDLg::onOk() {
    if (!updateData())
        return;
    step.type = type == Standard ? kStandardStep : kCustomStep;
    step.standardName = type == Standard ? text(kStandardName) : QString();
    // Has to be set before the size, because form() reads it.
    step.sizeForm = text(kSizeForm);
    step.condition = text(kCondition);
    // Forms other than Given and Formula are stored with an empty size, even if something was
    // typed before the form was changed.
    step.size = step.form() == SizeForm::Given ? givenSize : QString();
    // Joined with '*' in the order length, width, thickness, as allowances() splits them.
    if (step.form() == SizeForm::Formula)
        step.size =
            kiv_FtoS(allowances[0], 1) + '*' + kiv_FtoS(allowances[1], 1) + '*' + kiv_FtoS(allowances[2], 1);
    // Runs before fitToFile, so it gets the texts at full length. When it refuses, the dialog
    // stays open and the next OK sets the step again.
    if (!fitForField({step.name, step.size, step.material, step.requirement}))
        return;
    step.fitToFile();
    endDialog(OK);
}
