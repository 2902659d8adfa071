#pragma once

#include "platform/editor/input.h"

// Somebody at the window who gives these answers one after the other, selects nothing more, and cancels what
// comes behind them.
struct Person : InputSource {
    explicit Person(std::vector<InputAnswer> answers) : answers(std::move(answers)) { setInputSource(this); }
    ~Person() override { setInputSource(nullptr); }

    static InputAnswer click(AcDbObjectId entity, const AcGePoint3d& at = {}) {
        return {.kind = InputAnswer::Entities, .point = at, .entities = {entity}, .hasPoint = true};
    }

    InputAnswer ask(const InputRequest& request) override {
        print(request.prompt);
        if (request.kind == InputRequest::Selection)
            return {.kind = InputAnswer::Enter};
        return next < answers.size() ? answers[next++] : InputAnswer();
    }
    void print(const QString& text) override { heard += text.trimmed().toStdString() + '\n'; }
    bool isScript() const override { return false; }

    const std::vector<InputAnswer> answers;
    size_t next = 0;
    std::string heard;
};
