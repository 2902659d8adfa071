#include "platform/editor/output.h"
#include "platform/host/other_programs.h"

// The renderer is a program of its own. It leaves its folder and its window in the registry.

namespace {

const QString kRendererKey = "Software\\Tengyue\\Qorvis\\General";
constexpr int kSecondsToStart = 10;

std::optional<OtherPrograms::Window> FindRendererWindow() {
    const std::optional<QVariantMap> key = otherPrograms().registryKey(kRendererKey);
    const OtherPrograms::Window window = key ? key->value("ZELHwnd").toUInt() : 0;
    return window && otherPrograms().exists(window) ? std::optional(window) : std::nullopt;
}

void StartRenderer() {
    const std::optional<QVariantMap> key = otherPrograms().registryKey(kRendererKey);
    if (!key)
        return;
    if (!key->contains("AppLocation")) {
        acedAlert("請先運行一次虛擬現實");
        return;
    }
    otherPrograms().start(key->value("AppLocation").toString() + "qorvis.exe");
    for (int second = 0; second < kSecondsToStart; second++) {
        otherPrograms().waitASecond();
        if (FindRendererWindow())
            return;
    }
}

// The renderer takes the size in characters, the closing null included.
void SendRendererText(OtherPrograms::Window window, const QString& text) {
    constexpr int kText = 1;
    otherPrograms().sendCopyData(window, kText, text.size() + 1, text);
}

} // namespace

void cmd_hExport() {
    if (!FindRendererWindow())
        StartRenderer();
    if (const auto window = FindRendererWindow()) {
        otherPrograms().maximise(*window);
        SendRendererText(*window, "AutoMerge");
    } else {
        acedAlert("無法啟動虛擬現實!");
    }
}
