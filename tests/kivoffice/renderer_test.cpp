#include "platform/host/other_programs.h"
#include "tests/support/test_root.h"

namespace {

// Its window is there after so many seconds.
struct Renderer : OtherPrograms {
    Renderer(QVariantMap values, int seconds) : values(values), seconds(seconds) { setOtherPrograms(this); }
    ~Renderer() override { setOtherPrograms(nullptr); }

    std::optional<QVariantMap> registryKey(const QString&) override { return values; }
    bool exists(Window window) override { return window == 7 && waited >= seconds; }
    void waitASecond() override { waited++; }

    QVariantMap values;
    int seconds, waited = 0;
};

} // namespace

using RendererHandOff = Installed;

TEST_F(RendererHandOff, ItIsStartedOnlyWhenItsWindowIsGone) {
    const QVariantMap known = {{"ZELHwnd", 7}, {"AppLocation", "C:\\a b\\"}};
    const QString start = "start C:\\a b\\qorvis.exe", maximise = "maximise 7",
                  send = "send 7 kind 1 size 10 AutoMerge";
    const struct {
        QVariantMap values;
        int seconds, waited;
        QStringList calls, messages;
    } cases[] = {
        {known, 0, 0, {maximise, send}},
        {known, 3, 3, {start, maximise, send}},
        {known, 11, 10, {start}, {"無法啟動虛擬現實!"}},
        {{}, 0, 0, {}, {"請先運行一次虛擬現實", "無法啟動虛擬現實!"}},
    };
    for (const auto& c : cases) {
        const Renderer renderer(c.values, c.seconds);
        const size_t before = recordedCalls().size();
        EXPECT_EQ(run("hExport").split('\n').filter("虛擬現實"), c.messages);
        const std::vector<QString> calls = recordedCalls();
        EXPECT_EQ(QStringList(calls.begin() + before, calls.end()), c.calls);
        EXPECT_EQ(renderer.waited, c.waited);
    }
}

TEST_F(RendererHandOff, WithoutARegistryTheUserIsTold) {
    EXPECT_EQ(run("hExport").split('\n').filter("虛擬現實"), QStringList{"無法啟動虛擬現實!"});
    EXPECT_EQ(recordedCalls().back(), "registry Software\\Tengyue\\Qorvis\\General");
}
