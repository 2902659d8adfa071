#pragma once

#include "platform/dialogs/driver.h"

#include <QStringList>

#include <functional>

// Answers dialogs with the given lines, while it lives.
class Script : public DialogDriver {
public:
    explicit Script(const QStringList& lines) : lines(lines) { setDialogDriver(this); }
    ~Script() override { setDialogDriver(nullptr); }

    std::optional<QString> nextAnswer() override {
        meanwhile();
        if (lines.isEmpty() || !failure.isEmpty())
            return {};
        return lines.takeFirst();
    }
    bool awaits(const QString& box) override { return isBoxAnswer(lines.value(0), box); }
    void tell(const QString& text) override { printed << text; }
    void fail(const QString& reason) override { failure = reason; }

    QStringList lines;
    QStringList printed;
    QString failure;
    std::function<void()> meanwhile = [] {}; // what others do while the user thinks
};
