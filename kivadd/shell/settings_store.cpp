#include "kivadd/shell/settings_store.h"

#include "kivadd/shell/hw_label.h"
#include "kivadd/shell/record_file.h"
#include "kivadd/shell/text_files.h"
#include "kivadd/shell/texts.h"

#include <QDir>

#include <algorithm>

// A setting is a line "key=value"; other lines are left as they are. Keys don't regard capitals.

static bool settingsFileOf(const QString& section, QString& path) {
    QString root;
    if (!kiv_GetKivPath(root))
        return false;
    path = root + "user/" + section + ".tdd";
    return true;
}

// The place of the key's first line, with its value; -1 when there is none.
static int findKey(const QStringList& lines, const QString& key, QString* value = nullptr) {
    for (int i = 0; i < lines.size(); ++i) {
        if (!sameText(lines[i].section('=', 0, 0).trimmed(), key))
            continue;
        if (value)
            *value = lines[i].section('=', 1).trimmed(); // a file's name may hold another "="
        return i;
    }
    return -1;
}

StoredValue::StoredValue(const QString& key, QString& value)
    : variable(&value), lines{{key, [&value] { return value; },
                               [&value](const QString& text) { value = text; }}} {}

StoredValue::StoredValue(const QString& key, const void* variable, std::function<int()> get,
                         std::function<void(int)> set)
    : variable(variable), lines{{key, [get] { return QString::number(get()); },
                                 [set](const QString& text) { set(leadingInteger(text)); }}} {}

StoredValue::StoredValue(const QString& key, int& value)
    : StoredValue(
          key, &value, [&value] { return value; }, [&value](int read) { value = read; }) {}

StoredValue::StoredValue(const QString& key, bool& value)
    : StoredValue(
          key, &value, [&value] { return int(value); }, [&value](int read) { value = read != 0; }) {}

StoredValue::StoredValue(const QString& key, double& value)
    : variable(&value), lines{{key, [&value] { return kiv_FtoS(value, 10); },
                               [&value](const QString& text) { value = leadingNumber(text); }}} {}

// A catalogue label takes a line for each of its texts.
StoredValue::StoredValue(const QString& key, tagHwLabel& value)
    : variable(&value), lines{StoredValue(key + ".m_partname", value.m_partname).lines[0],
                              StoredValue(key + ".m_partno", value.m_partno).lines[0],
                              StoredValue(key + ".m_styleno", value.m_styleno).lines[0]} {}

Remembered::Remembered(const QString& section, std::vector<StoredValue> settings)
    : section(section), settings(std::move(settings)) {}

bool Remembered::readExcept(const std::vector<const void*>& preset) const {
    if (settings.empty())
        return true;
    QString path;
    QStringList stored;
    if (!settingsFileOf(section, path) || !kiv_ReadStringFile(path, stored))
        return false;
    bool all = true;
    for (const StoredValue& setting : settings) {
        if (std::ranges::find(preset, setting.variable) != preset.end())
            continue;
        for (const StoredValue::Line& line : setting.lines) {
            if (QString text; findKey(stored, line.key, &text) >= 0)
                line.take(text);
            else
                all = false;
        }
    }
    return all;
}

void Remembered::write() const {
    QString path;
    if (settings.empty() || !settingsFileOf(section, path))
        return;
    QStringList stored;
    if (!kiv_ReadStringFile(path, stored) && QFile::exists(path))
        return; // writing would lose what can't be read now
    if (stored.removeIf(std::not_fn(isTextLine)) > 0 && !keepUnreadFile(path))
        return;
    QStringList changed = stored;
    for (const StoredValue& setting : settings) {
        for (const StoredValue::Line& line : setting.lines) {
            const QString text = line.key + '=' + line.text();
            if (const int place = findKey(changed, line.key); place >= 0)
                changed[place] = text;
            else
                changed += text;
        }
    }
    if (changed == stored)
        return; // writing takes far longer than reading
    QDir().mkpath(QFileInfo(path).path());
    kiv_WriteStringFile(path, changed);
}
