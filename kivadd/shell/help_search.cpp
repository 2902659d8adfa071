#include "kivadd/shell/help_search.h"

#include <algorithm>

namespace {

// In a row stands what means the same to whoever looks for it. A word may stand in several.
const QString kSameLetters = "柜櫃 制製 复復複覆 准準 台臺檯枱 里裡裏 布佈 朮術 系係繫 后後 于於 并並併 采採 "
                             "坐座 鏈鍊 鉸絞 鉆鑽 划劃 涂塗 托託 挂掛 杆桿 注註 余餘 具俱 家傢 占佔 周週 "
                             "銹鏽 范範 凈淨 櫥廚橱 擋檔 回迴 只隻 扣釦 鋪舖 盤碟 岭嶺";
const char* const kSameWords[] = {
    // the program
    "鼠標 滑鼠", "單擊 點擊 按一下", "雙擊 點兩下", "拖動 拖曳 拖拉", "菜單 選單 功能表", "對話框 對話方塊",
    "視窗 窗口", "屏幕 螢幕", "程序 程式", "軟件 軟體", "命令 指令", "命令行 命令列 指令列", "默認 缺省 預設",
    "設定 設置", "勾上 勾選 打勾", "空格 空白", "查找 搜尋 搜索 尋找 查詢", "信息 訊息 資訊",
    // files
    "文件 檔案", "圖形文件 圖檔", "文件夾 資料夾 目錄", "保存 儲存 存檔 存盤", "打開 開啟",
    "打印 列印 印表機", "導入 匯入", "導出 匯出 輸出", "資料 數據", "工作簿 活頁簿", "模板 範本 樣板",
    // drawing
    "復制 拷貝", "鏡像 鏡射", "復原 還原 撤銷 回復", "恢復 還原 回復", "增加 新增 添加", "新建 新增",
    "刪除 移除", "選擇 選取 點選", "群組 編組 組合", "分解 打散 炸開", "復合線 聚合線 多段線", "立體 三維 3D",
    "平面 二維 2D", "渲染 算圖", "表達式 運算式 公式", "自定義 自訂", "定制 自訂 客製", "倒圓 圓角 導角",
    "毫米 公釐 公分 mm", "米 公尺", "克 公克",
    // furniture
    "柜子 衣柜 書柜 鞋柜 電視柜", "旁板 側板", "擱板 層板", "頂板 天板", "門 門板 門片 門扇",
    "滑動門 移門 拉門 推拉門 推門 滑門", "鉸鏈 後鈕", "滑道 滑軌 軌道 導軌", "拉手 把手 手把",
    "偏心件 三合一 KD", "圓榫 元榫 木榫 木釘", "擱板銷 層板粒 銅珠", "螺釘 螺絲", "衣杆 吊衣桿",
    "柜腳 調整腳", "台腳 桌腳", "辦公桌 書桌", "屏風 隔屏", "櫥柜 廚具 流理台", "吊柜 上柜", "地柜 下柜 底柜",
    "爐具 爐灶 瓦斯爐", "封邊帶 封邊條", "刨花板 塑合板", "纖維板 密集板 密迪板 中纖板", "膠合板 夾板 合板",
    "細木工板 木心板", "防火板 美耐板",
    // the workshop and the office
    "鑽孔 打孔", "挖洞 挖孔 開孔", "開料 投料 裁板 裁切", "明細表 料單 材料表 BOM", "工藝 製程", "價格 價錢",
    "報價 估價"};

// With one letter for all that are written for each other, so that places stay what they are.
QString plain(QString text) {
    static const QHash<QChar, QChar> firstOf = [] {
        QHash<QChar, QChar> found;
        for (const QString& row : kSameLetters.split(' '))
            for (const QChar letter : row)
                found[letter] = row.front();
        return found;
    }();
    for (QChar& letter : text)
        letter = firstOf.value(letter, letter.toLower());
    return text;
}

// The longest word of the table with which the text begins, and all that mean the same; else its first
// letter.
QStringList wordsLike(QStringView text) {
    static const std::vector<QStringList> rows = [] {
        std::vector<QStringList> found;
        for (const char* row : kSameWords)
            found.push_back(plain(row).split(' '));
        return found;
    }();
    QString longest = text.first(1).toString();
    for (const QStringList& row : rows)
        for (const QString& word : row)
            if (word.size() > longest.size() && text.startsWith(word))
                longest = word;
    QStringList same = {longest};
    for (const QStringList& row : rows)
        if (row.contains(longest))
            same += row;
    return same;
}

QRegularExpression patternOf(const QString& word) {
    QString pattern;
    for (qsizetype at = 0; at < word.size();) {
        QStringList same = wordsLike(QStringView(word).sliced(at));
        at += same.front().size();
        std::ranges::sort(same, std::greater(), &QString::size); // all of a longer one is lit up
        std::ranges::transform(same, same.begin(),
                               [](const QString& each) { return QRegularExpression::escape(each); });
        pattern += "(?:" + same.join('|') + ')';
    }
    return QRegularExpression(pattern);
}

} // namespace

HelpSearch::HelpSearch(const QString& typed) {
    for (const QString& word : plain(typed).simplified().split(' ', Qt::SkipEmptyParts))
        words.push_back(patternOf(word));
}

bool HelpSearch::hasAll(const QString& text) const {
    const QString searched = plain(text);
    return std::ranges::all_of(words, [&](const auto& word) { return searched.contains(word); });
}

std::vector<HelpSearch::Place> HelpSearch::places(const QString& text) const {
    const QString searched = plain(text);
    std::vector<Place> found;
    for (const QRegularExpression& word : words)
        for (auto each = word.globalMatch(searched); each.hasNext();) {
            const QRegularExpressionMatch match = each.next();
            found.push_back({int(match.capturedStart()), int(match.capturedEnd())});
        }
    return found;
}

QString withBlanks(const QString& typed) {
    static const QRegularExpression pair("(\\p{Han}{2})(?=\\p{Han}{2})");
    return QString(typed).replace(pair, "\\1 ");
}
