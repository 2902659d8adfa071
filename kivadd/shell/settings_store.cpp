#include "kivadd/shell/settings_store.h"

#include "kivadd/shell/hw_label.h"
#include "kivadd/shell/text_files.h"
#include "kivadd/shell/texts.h"

#include <QDir>

// A setting is a line "key=value"; other lines are left as they are. Keys don't regard capitals.

static bool fileOf(const QString& section, QString& path) {
    QString root;
    if (!kiv_GetKivPath(root))
        return false;
    path = root + "user/" + section + ".tdd";
    return true;
}

// The place of the key's first line, with its value; -1 when there is none.
static int find(const QStringList& lines, const QString& key, QString* value = nullptr) {
    for (int i = 0; i < lines.size(); ++i) {
        QStringList parts;
        kiv_StringDivide(lines[i], '=', parts);
        if (parts.isEmpty() || !sameText(parts[0], key))
            continue;
        if (value)
            *value = parts.value(1);
        return i;
    }
    return -1;
}

void kiv_W(const QString& section, const QString& key, const QString& value) {
    QString path;
    if (!fileOf(section, path))
        return;
    QStringList lines;
    if (!kiv_ReadStringFile(path, lines) && QFile::exists(path))
        return; // writing would lose what can't be read now
    const QString line = key + '=' + value;
    const int place = find(lines, key);
    if (place >= 0 && lines[place] == line)
        return; // writing takes far longer than reading
    if (place < 0)
        lines += line;
    else
        lines[place] = line;
    QDir().mkpath(QFileInfo(path).path());
    kiv_WriteStringFile(path, lines);
}

void kiv_W(const QString& section, const QString& key, int value) {
    kiv_W(section, key, QString::number(value));
}

void kiv_W(const QString& section, const QString& key, double value) {
    kiv_W(section, key, kiv_FtoS(value, 10));
}

bool kiv_R(const QString& section, const QString& key, QString& value) {
    QString path;
    QStringList lines;
    return fileOf(section, path) && kiv_ReadStringFile(path, lines) && find(lines, key, &value) >= 0;
}

bool kiv_R(const QString& section, const QString& key, int& value) {
    QString text;
    if (!kiv_R(section, key, text))
        return false;
    value = leadingInteger(text);
    return true;
}

bool kiv_R(const QString& section, const QString& key, bool& value) {
    int number = value;
    const bool found = kiv_R(section, key, number);
    value = number != 0;
    return found;
}

bool kiv_R(const QString& section, const QString& key, double& value) {
    QString text;
    if (!kiv_R(section, key, text))
        return false;
    value = leadingNumber(text);
    return true;
}

// A catalogue label takes a line for each of its texts.
static constexpr struct {
    const char* suffix;
    QString tagHwLabel::*text;
} labelTexts[] = {
    {".m_partname", &tagHwLabel::m_partname},
    {".m_partno", &tagHwLabel::m_partno},
    {".m_styleno", &tagHwLabel::m_styleno},
};

void kiv_W(const QString& section, const QString& key, const tagHwLabel& value) {
    for (const auto& [suffix, text] : labelTexts)
        kiv_W(section, key + suffix, value.*text);
}

bool kiv_R(const QString& section, const QString& key, tagHwLabel& value) {
    bool all = true;
    for (const auto& [suffix, text] : labelTexts)
        all = kiv_R(section, key + suffix, value.*text) && all;
    return all;
}
