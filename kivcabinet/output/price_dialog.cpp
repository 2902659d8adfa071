#include "kivcabinet/output/price_dialog.h"

#include "kivcabinet/model/help_button.h"
#include "platform/dialogs/dialog.h"

namespace {

struct CCabPriceDlg : Dialog {
    enum { ByUnit = 1003, ByLength = 1004, GroundPrice = 1064, WallPrice = 1065 };

    KitchenCabinetSet& terms;

    explicit CCabPriceDlg(KitchenCabinetSet& terms) : Dialog(116, "櫥柜報價"), terms(terms) {
        const auto scheme = [&](int id, const QString& text, int pricing) {
            return radio(id, text, terms.pricing).onChange([this, pricing] { showScheme(pricing); });
        };
        const auto price = [&](const QString& text, int id, double& value) {
            constexpr double kMost = 1e9;
            return row(label(text), edit(id, value).range(0, kMost), label("RMB/米"));
        };
        group("計價方案", scheme(ByUnit, "按單元計算價格 (&U)", KitchenCabinetSet::ByUnit),
              scheme(ByLength, "按長度計算價格 (&L)", KitchenCabinetSet::ByLength));
        group("台面", row(label("材料"), edit(1012, terms.worktopMaterial).width(160)),
              row(label("規格"), edit(1014, terms.worktopSpecification).width(160)),
              price("單價", 1015, terms.worktopPrice));
        group("柜體價格", price("吊柜", WallPrice, terms.wallPrice),
              price("地柜", GroundPrice, terms.groundPrice));
        buttons(ok(), cancel(), kitchenHelp(*this, "CCabPriceDlg"));
    }

    void onInit() override {
        showScheme(terms.pricing == KitchenCabinetSet::ByUnit ? KitchenCabinetSet::ByUnit
                                                              : KitchenCabinetSet::ByLength);
    }

    // What was typed gives way to the values that the dialog was opened with.
    void showScheme(int pricing) {
        terms.pricing = pricing;
        updateData(false);
        for (int id : {GroundPrice, WallPrice})
            enable(id, pricing == KitchenCabinetSet::ByLength);
    }
};

} // namespace

bool askForQuotationTerms(KitchenCabinetSet& set) {
    KitchenCabinetSet asked = set;
    if (CCabPriceDlg(asked).exec() != Dialog::OK)
        return false;
    set = std::move(asked);
    return true;
}
