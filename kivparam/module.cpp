#include "kivadd/module.h"

#include "kivparam/exchange/quotation_rows.h"

// The parametric module's start: one command, and the exchange with the renderer as LISP functions.

static const std::vector<func_entry> commands = {KIV_COMMAND(ParamUnit, "參數化單元", "參數化部件庫")};

static const std::vector<func_entry> lispFunctions = {
    KIV_COMMAND(ImportFromZel, "交換文件", "導入板件"),
    KIV_COMMAND(ImportUnitFromZel, "交換文件", "導入柜體"),
    KIV_COMMAND(ExportZelQuoDataToXls, "交換文件", "輸出導入柜體的報價"),
    KIV_COMMAND(ExportBdToZel, "交換文件", "導出板件"),
};

extern "C" Q_DECL_EXPORT AcRx::AppRetCode acrxEntryPoint(AcRx::AppMsgCode message, int code) {
    if (message == AcRx::kInitAppMsg) {
        addMenu("柜體(&C)", {"參數化單元", "交換文件"});
        kiv_RegistryCmds(commands);
        registerStandIn(kImportedQuotation);
    }
    // Stands outside the test because the host asks for LISP functions with later messages of
    // their own.
    serveLispFunctions(lispFunctions, message, code);
    return AcRx::kRetOK;
}
