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
    "設定 設置", "勾上 勾選 打勾", "空格 空白", "查找 搜尋 搜索 尋找 查詢 找不到", "信息 訊息 資訊",
    "快捷鍵 快速鍵 熱鍵 F3",
    // files
    "文件 檔案", "圖形文件 圖檔", "文件夾 資料夾 目錄", "保存 儲存 存檔 存盤", "打開 開啟 開啟舊檔",
    "打印 列印 印表機", "副本 自動存檔 自動保存 自動儲存 救回", "當機 當掉", "導入 匯入", "導出 匯出 輸出",
    "資料 數據", "工作簿 活頁簿", "模板 範本 樣板",
    // drawing
    "復制 拷貝", "鏡像 鏡射", "復原 還原 撤銷 回復 上一步", "恢復 還原 回復", "增加 新增 添加", "新建 新增",
    "刪除 移除 刪掉", "選擇 選取 點選", "框選 全選", "點板 選不到 點不到 選不了", "群組 編組 組合",
    "顯示全部板件 看不見 看不到 不見了", "分解 打散 炸開", "復合線 聚合線 多段線", "立體 三維 3D",
    "平面 二維 2D", "渲染 算圖", "圖紙 出圖 施工圖 三視圖 工程圖", "拆裝圖 爆炸圖", "移動圖形 平移",
    "轉動圖形 視角 側視", "表達式 運算式 公式", "自定義 自訂", "定制 自訂 客製", "倒圓 圓角 導角", "長 長度",
    "寬 寬度", "高 高度", "深 深度", "厚 厚度", "標尺寸 標注 尺寸線", "鎖點 捕捉 抓點", "兩板內距 量距離",
    "板件規格 量尺寸", "面積 才數", "對角相接 斜角 斜邊 斜接",
    "改變柜子的尺寸 改尺寸 改大小 改寬 改窄 加寬 加高 加深", "毫米 公釐 公分 英吋 mm", "米 公尺", "克 公克",
    // furniture
    "第一個柜子 衣柜 書柜 鞋柜 電視柜 高柜 矮柜 電器柜 床頭柜 收納柜 浴柜", "板式家具 系統家具 系統柜",
    "板件 板子 木板", "旁板 側板", "擱板 層板", "頂板 天板", "門 門板 門片 門扇 柜門",
    "滑動門 移門 拉門 推拉門 推門 滑門", "銑形 銑槽 溝槽 開槽 開溝", "立隔板 隔板 立板 中立板 分隔",
    "材料 材質", "油漆 烤漆 噴漆", "玻璃框架門 玻璃門 鋁框門", "開門 打開門 門打不開", "間隙 門縫 留縫",
    "彎板 弧形", "掩門 蓋柱", "嵌門 入柱", "鉸鏈 後鈕 緩衝 大彎 中彎 直臂", "抽屜 抽斗",
    "面板 屜面板 抽屜面板 抽頭", "滑道 滑軌 軌道 導軌 緩衝", "拉手 把手 手把", "摳手 取手",
    "偏心件 三合一 KD", "圓榫 元榫 木榫 木釘", "擱板銷 層板粒 銅珠", "螺釘 螺絲", "衣杆 吊衣桿",
    "柜腳 調整腳", "台腳 桌腳", "辦公桌 書桌", "屏風 隔屏 隔間", "櫥柜 廚具 流理台", "吊柜 上柜",
    "地柜 下柜 底柜 中島", "轉角 牆角", "牆角 角柜 轉角柜", "擋灰條 踢腳板", "爐具 爐灶 瓦斯爐",
    "洗碗機 烘碗機 烤箱 洗衣機", "封邊帶 封邊條", "刨花板 塑合板 系統板", "纖維板 密集板 密迪板 中纖板",
    "膠合板 夾板 合板", "細木工板 木心板", "防火板 美耐板",
    // the workshop and the office
    "線孔 插座孔", "鑽孔 打孔", "挖洞 挖孔 開孔", "開料 投料 裁板 裁切 排版 排料", "明細表 料單 材料表 BOM",
    "工藝 製程", "價格 價錢 單價 總價 金額", "貨幣 台幣 幣別", "報價 估價 報價單 估價單", "折扣 打折 折數",
    "干涉 碰撞 撞到 重疊"};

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

const std::vector<QStringList>& rowsOfWords() {
    static const std::vector<QStringList> rows = [] {
        std::vector<QStringList> found;
        for (const char* row : kSameWords)
            found.push_back(plain(row).split(' '));
        return found;
    }();
    return rows;
}

// The longest word of the table with which the text begins, or else its first letter.
QString firstWord(QStringView text) {
    QString longest = text.first(1).toString();
    for (const QStringList& row : rowsOfWords())
        for (const QString& word : row)
            if (word.size() > longest.size() && text.startsWith(word))
                longest = word;
    return longest;
}

QRegularExpression patternOf(const QString& word) {
    QString pattern;
    for (qsizetype at = 0; at < word.size();) {
        QStringList same = {firstWord(QStringView(word).sliced(at))};
        at += same.front().size();
        for (const QStringList& row : rowsOfWords())
            if (row.contains(same.front()))
                same += row;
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
        words.push_back({patternOf(word)});
}

void HelpSearch::weigh(const QStringList& texts) {
    for (Word& word : words) {
        const auto having = std::ranges::count_if(
            texts, [&](const QString& text) { return plain(text).contains(word.pattern); });
        word.weight = 1000 / int(std::max<qsizetype>(having, 1));
    }
}

int HelpSearch::weightIn(const QString& text) const {
    const QString searched = plain(text);
    int sum = 0;
    for (const Word& word : words)
        sum += searched.contains(word.pattern) ? word.weight : 0;
    return sum;
}

std::vector<HelpSearch::Place> HelpSearch::places(const QString& text) const {
    const QString searched = plain(text);
    std::vector<Place> found;
    for (const Word& word : words)
        for (auto each = word.pattern.globalMatch(searched); each.hasNext();) {
            const QRegularExpressionMatch match = each.next();
            found.push_back({int(match.capturedStart()), int(match.capturedEnd())});
        }
    return found;
}

QString withBlanks(const QString& typed) {
    static const QRegularExpression run("\\p{Han}+|[^\\p{Han}\\s]+"), chinese("\\p{Han}");
    QStringList words, single; // beside a word a single letter says little
    for (auto each = run.globalMatch(plain(typed)); each.hasNext();) {
        const QString text = each.next().captured();
        if (!text.contains(chinese)) {
            (text.size() > 1 ? words : single) << text;
            continue;
        }
        QString rest; // what no known word has taken
        for (qsizetype at = 0; at < text.size();) {
            const QString word = firstWord(QStringView(text).sliced(at));
            const bool isKnown = word.size() > 1;
            at += word.size();
            if (!isKnown)
                rest += word;
            if (isKnown || at == text.size()) {
                if (rest.size() == 1)
                    single << rest;
                for (qsizetype i = 0; i + 1 < rest.size(); ++i)
                    words << rest.sliced(i, 2);
                rest.clear();
            }
            if (isKnown)
                words << word;
        }
    }
    return (words.isEmpty() ? single : words).join(' ');
}
