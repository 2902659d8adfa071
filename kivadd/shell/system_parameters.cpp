#include "kivadd/shell/system_parameters.h"

tagParamSet& systemParameters() {
    static tagParamSet live;
    return live;
}

void kiv_GetParamSetData(tagParamSet& parameters) { parameters = systemParameters(); }
void readSystemParameters() {}
