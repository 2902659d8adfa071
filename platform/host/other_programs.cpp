#include "platform/host/other_programs.h"

#include "platform/editor/commands.h"
#include "platform/editor/output.h"
#include "platform/editor/paths.h"

#include <QProcess>
#include <QThread>

static OtherPrograms* replacedPrograms = nullptr;

std::optional<QVariantMap> OtherPrograms::registryKey(const QString& key) {
    recordCall("registry " + key);
    return {};
}

bool OtherPrograms::exists(Window) { return false; }

void OtherPrograms::start(const QString& program) {
    recordCall("start " + program);
    QProcess::startDetached(nativePath(program), {});
}

void OtherPrograms::waitASecond() { QThread::sleep(1); }

void OtherPrograms::maximise(Window window) { recordCall(QString("maximise %1").arg(window)); }

void OtherPrograms::sendCopyData(Window window, int kind, int size, const QString& text) {
    recordCall(QString("send %1 kind %2 size %3 %4").arg(window).arg(kind).arg(size).arg(text));
}

OtherPrograms& otherPrograms() {
    static OtherPrograms own;
    return replacedPrograms ? *replacedPrograms : own;
}

void setOtherPrograms(OtherPrograms* programs) { replacedPrograms = programs; }

void GGenSectNew() {
    recordCall("GGenSectNew");
    reportFault("\n沒有安裝剖視圖模塊。");
}
