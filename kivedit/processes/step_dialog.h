#pragma once

#include "kivedit/processes/schemes.h"
#include "platform/dialogs/dialog.h"

// One step of a scheme, and its place among the others.
class CProcessModeDataDLg : public Dialog {
public:
    tagOneProcData step;
    int position; // from 0

    CProcessModeDataDLg(const tagOneProcData& step, int position, int positions);
    void onInit() override;
    void onOk() override;

private:
    enum Type { Standard, Custom };

    void showType();
    void enableSizeInputs();

    int type;
    double allowances[3] = {};
    QString givenSize;
};
