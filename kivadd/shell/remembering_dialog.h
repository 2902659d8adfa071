#pragma once

#include "kivadd/shell/settings_store.h"
#include "platform/dialogs/dialog.h"

// A dialog that opens with the values of its last OK. It says once which they are:
//
//     Remembered remembered() override { return {"CCurveBdDlg", {{"m_W", W}, {"m_H", H}}}; }
//
// One that has more to do on opening, or checks its values on OK, calls these two from its own.
class KIVADD_API RememberingDialog : public Dialog {
public:
    using Dialog::Dialog;

    void onInit() override; // reads the settings and shows them
    void onOk() override;   // takes the controls' values, stores them and closes

protected:
    virtual Remembered remembered() = 0;
};
