#include "platform/dialogs/driver.h"
#include "platform/drawing/database.h"
#include "platform/editor/commands.h"
#include "platform/editor/input.h"
#include "platform/editor/paths.h"
#include "platform/editor/point_text.h"
#include "platform/text_encoding.h"

#include <QCoreApplication>
#include <QHash>
#include <QRegularExpression>
#include <QTextStream>

#include <cstdlib>

namespace {

// A handler that asks on and on after the script's end would never come back.
constexpr int kMostCancels = 100000;

class Script : public InputSource, public DialogDriver {
public:
    Script(QTextStream& script, QTextStream& out, bool typed) : script(script), out(out), typed(typed) {}

    int run() {
        while (std::optional<QString> line = nextLine("命令:")) {
            if (isDialogAnswer(*line))
                answerWindow(*line);
            else if (line->startsWith("? "))
                showFile(line->mid(2).trimmed());
            else if (!isKey(*line) && !runCommand(*line))
                stop("沒有命令「" + *line + "」。");
            if (qApp)
                QCoreApplication::processEvents();
            runPostedCommands();
            out.flush(); // so that a crash loses nothing that was said before
        }
        return status;
    }

    int giveUp() {
        ended = true;
        return 1;
    }

    // The prompts.
    InputAnswer ask(const InputRequest& request) override {
        while (std::optional<QString> line = nextLine(request.prompt, typed)) {
            if (isDialogAnswer(*line)) {
                answerWindow(*line);
                continue;
            }
            InputAnswer answer;
            if (toAnswer(*line, request, answer))
                return answer;
            stop("沒有這個物體:" + *line);
        }
        if (++cancels > kMostCancels) {
            tell("腳本已結束,但命令沒有停止。");
            out.flush();
            std::_Exit(1);
        }
        return {};
    }
    void print(const QString& text) override { show(text); }
    void reject(const QString& reason) override { stop(reason); }
    void workFailed() override { status = !typed; }
    void quit() override { ended = true; }
    bool isScript() const override { return true; }

    void tell(const QString& message) override { out << withoutBreaks(message) << '\n'; }

    // The dialogs.
    std::optional<QString> nextAnswer() override { return nextLine(typed ? "對話框:" : ""); }
    bool awaits(const QString& box) override {
        QString line;
        while (!typed && !ended && readLine(line)) {
            if (!isPassedOver(line)) {
                lineAhead = line;
                --lineNumber;
                return isBoxAnswer(line, box);
            }
        }
        return typed;
    }
    void ask(const QString& question) override { show(question); }
    void fail(const QString& reason) override { stop(reason); }

private:
    // The command line.
    void show(const QString& message) {
        if (!isQuiet)
            tell(message);
    }

    // Somebody at the terminal can correct the answer.
    void stop(const QString& reason) {
        if (ended)
            return;
        tell(typed ? reason : QString("第 %1 行:%2").arg(lineNumber).arg(reason.trimmed()));
        ended = !typed;
        status = !typed;
    }

    bool readLine(QString& line) {
        if (lineAhead)
            line = *std::exchange(lineAhead, {});
        else if (!script.readLineInto(&line))
            return false;
        ++lineNumber;
        line = line.trimmed();
        return true;
    }

    static bool isPassedOver(const QString& line) { return line.isEmpty() || line.startsWith('#'); }

    // The next line that answers something, shown behind the prompt as the command line shows it. Somebody at
    // the terminal answers a question with the Enter key, in a file an empty line is there for the reader.
    std::optional<QString> nextLine(const QString& prompt, bool takesEnter = false) {
        QString line;
        do {
            if (typed && !ended) {
                out << prompt.trimmed() << ' ';
                out.flush();
            }
            if (ended || !readLine(line)) {
                if (!ended && !prompt.isEmpty() && isCommandActive())
                    show(prompt.trimmed() + " *取消*");
                ended = true;
                return {};
            }
            if (takesEnter && line.isEmpty())
                return "<enter>";
        } while (isPassedOver(line) || isNaming(line) || isForReader(line));
        if (!typed && !prompt.isEmpty() && !isDialogAnswer(line))
            show(prompt.trimmed() + ' ' + line);
        return line;
    }

    void answerWindow(const QString& line) {
        if (!answerOpenWindow(line))
            stop("沒有打開的對話框:" + line.section(']', 0, 0) + "]");
    }

    // `? off` silences the command line until `? on`, and `? "text"` prints the text.
    bool isForReader(const QString& line) {
        const bool isText = line.size() > 3 && line.startsWith("? \"") && line.endsWith('"');
        if (isText)
            tell(line.mid(3, line.size() - 4));
        else if (line == "? off" || line == "? on")
            isQuiet = line == "? off";
        else
            return false;
        return true;
    }

    void showFile(const QString& name) {
        QString path;
        QStringList lines;
        if (!acedFindFile(name, path) || !readLines(path, lines))
            return tell("找不到文件 " + name);
        for (const QString& line : lines)
            out << "  " << line << '\n';
    }

    // `$name = -1` gives an entity a name. It is kept by its handle, so that it holds after the drawing was
    // opened again.
    bool isNaming(const QString& line) {
        static const QRegularExpression pattern("^\\$([^\\s=]+)\\s*=\\s*(\\S+)$");
        const QRegularExpressionMatch match = pattern.match(line);
        if (!match.hasMatch())
            return false;
        const AcDbObjectId entity = findEntity(match.captured(2));
        if (entity.isErased())
            stop("沒有這個物體:" + line);
        else
            names[match.captured(1)] = entity.handle();
        return true;
    }

    // By place in the order of making (from the end below 0), by handle after a #, or by the name given
    // before.
    AcDbObjectId findEntity(const QString& reference) const {
        const AcDbDatabase& drawing = AcDbDatabase::working();
        if (names.contains(reference))
            return drawing.objectByHandle(names[reference]);
        if (reference.startsWith('#'))
            return drawing.objectByHandle(reference.mid(1));
        bool isPlace;
        const int place = reference.toInt(&isPlace);
        if (place == -1)
            return drawing.lastEntity();
        const AcDbObjectIdArray entities = isPlace ? drawing.entities() : AcDbObjectIdArray();
        const qsizetype index = place > 0 ? place - 1 : qsizetype(entities.size()) + place;
        return index >= 0 && index < qsizetype(entities.size()) ? entities[index] : AcDbObjectId();
    }

    static bool isKey(const QString& line) {
        return QStringList{"<enter>", "<esc>", "<space>"}.contains(line, Qt::CaseInsensitive);
    }

    // False when the line names an entity that isn't there.
    bool toAnswer(const QString& line, const InputRequest& request, InputAnswer& answer) const {
        if (line.startsWith('$'))
            return toEntities(line, answer);
        const QString key = isKey(line) ? line.toLower() : QString();
        if (key == "<enter>") {
            answer.kind = InputAnswer::Enter;
        } else if (key == "<space>") {
            answer.kind = InputAnswer::Key;
            answer.key = kSpaceKey;
        } else if (line.startsWith('~') && pointFromText(line.mid(1), answer.point)) {
            answer.kind = InputAnswer::Point;
            answer.hasPoint = answer.moveOnly = true;
        } else if (key != "<esc>") {
            answer.kind = InputAnswer::Text;
            answer.text = line;
            answer.endsSelection = request.kind == InputRequest::Selection &&
                                   QStringList{"all", "p"}.contains(line, Qt::CaseInsensitive);
        }
        return true;
    }

    // `$board $-1`, with ` @x,y,z` for the point of the pick.
    bool toEntities(const QString& line, InputAnswer& answer) const {
        answer.kind = InputAnswer::Entities;
        answer.endsSelection = true;
        for (const QString& part : line.split(' ', Qt::SkipEmptyParts)) {
            if (part.startsWith('@')) {
                answer.hasPoint = pointFromText(part.mid(1), answer.point);
                if (!answer.hasPoint)
                    return false;
                continue;
            }
            const AcDbObjectId entity = part.startsWith('$') ? findEntity(part.mid(1)) : AcDbObjectId();
            if (entity.isErased())
                return false;
            answer.entities.push_back(entity);
        }
        return true;
    }

    QTextStream& script;
    QTextStream& out;
    const bool typed;
    QHash<QString, QString> names;    // to handles
    std::optional<QString> lineAhead; // read already, but not taken
    int lineNumber = 0;
    int cancels = 0;
    int status = 0;
    bool isQuiet = false; // what dialogs say, what the script asks for and faults are printed all the same
    bool ended = false;
};

} // namespace

int runScript(QTextStream& text, QTextStream& out, bool typed, const std::function<bool()>& start,
              const std::function<void()>& finish) {
    Script script(text, out, typed);
    InputSource* earlierSource = &inputSource();
    DialogDriver* earlierDriver = dialogDriver();
    setInputSource(&script);
    setDialogDriver(&script);
    const int status = !start || start() ? script.run() : script.giveUp();
    if (finish)
        finish();
    out.flush();
    setInputSource(earlierSource);
    setDialogDriver(earlierDriver);
    return status;
}

int runScript(const QString& text, QTextStream& out) {
    QString content = text;
    QTextStream script(&content);
    return runScript(script, out);
}
