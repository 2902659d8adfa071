#include "kivadd/shell/remembering_dialog.h"

void RememberingDialog::onInit() {
    remembered().read();
    updateData(false);
}

void RememberingDialog::onOk() {
    if (!updateData())
        return;
    remembered().write();
    endDialog(OK);
}
