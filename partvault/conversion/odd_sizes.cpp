/*
 * Collects the numbers of items that lie outside the range of their column, one kind at a time,
 * and later shows them in a single message.
 */
#include "kivadd/shell/texts.h"
#include "partvault/catalogue/kinds.h"
#include "partvault/conversion/conversion.h"
#include "platform/dialogs/messages.h"

void OddSizes::note(const QString& kind, const std::vector<SqlRow>& items) {
    for (const SqlRow& item : items) {
        QStringList label;
        for (const auto& [name, value] : item) {
            const HwColumn* column = findColumn(kind, name);
            if (!column || value.isNull())
                continue;
            // Texts are gathered as the row goes by, so a number is labelled with at most the
            // first three texts that stand before it.
            if (column->holds<QString>())
                label << value.toString();
            else if (!column->range.holds(value.toDouble()))
                found << QString("%1: %2 = %3")
                             .arg(label.first(std::min<qsizetype>(label.size(), 3)).join(' ').simplified(),
                                  name, kiv_FtoS(value.toDouble(), 4));
        }
    }
}

void OddSizes::tell() const {
    constexpr int kMostNamed = 20;
    if (found.isEmpty())
        return;
    // With 23 found, 20 are named and the last line gives the total of 23.
    const QString more = found.size() > kMostNamed ? QString("\n……共 %1 處").arg(found.size()) : "";
    messageBox("這些五金件的尺寸不可能是對的,請在五金件庫中改正:\n" + found.mid(0, kMostNamed).join('\n') +
               more);
}
