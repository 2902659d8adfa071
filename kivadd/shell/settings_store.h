#pragma once

#include "kivadd/export.h"

#include <QString>

#include <functional>
#include <type_traits>
#include <vector>

struct tagHwLabel;

// What dialogs and commands remember from one use to the next: values by section (a class name) and key (a
// member's name), one text file for each section in the folder "user" of the install root.

template <class T>
concept Enumeration = std::is_enum_v<T>;

// A key and the variable whose value is stored under it.
class KIVADD_API StoredValue {
public:
    StoredValue(const QString& key, QString& value);
    StoredValue(const QString& key, int& value);
    StoredValue(const QString& key, bool& value);
    StoredValue(const QString& key, double& value);
    StoredValue(const QString& key, tagHwLabel& value);

    // Stored as its number. The file can be edited, so what comes back may be none of the enumerators.
    template <Enumeration Enum>
    StoredValue(const QString& key, Enum& value)
        : StoredValue(
              key, &value, [&value] { return int(value); }, [&value](int read) { value = Enum(read); }) {}

private:
    friend class Remembered;
    StoredValue(const QString& key, const void* variable, std::function<int()> get,
                std::function<void(int)> set);

    struct Line {
        QString key;
        std::function<QString()> text;
        std::function<void(const QString&)> take;
    };
    const void* variable;
    std::vector<Line> lines;
};

// One list of settings that serves reading and writing. It refers to the variables, so a class hands it out
// from a function and doesn't keep it:
//
//     Remembered remembered() { return {"CShelfDlg", {{"m_H", H}, {"m_hinge", hinge}}}; }
//
// Dialogs have `RememberingDialog`, which also reads and writes it.
class KIVADD_API Remembered {
public:
    Remembered() = default;
    Remembered(const QString& section, std::vector<StoredValue> settings);
    bool empty() const { return settings.empty(); }

    // False when something is not stored; its variable stays as it was.
    bool read() const { return readExcept({}); }
    bool readExcept(const std::vector<const void*>& preset) const; // variables that keep the caller's values
    void write() const;                                            // other keys of the section stay

private:
    QString section;
    std::vector<StoredValue> settings;
};

// A single value. False, and the value as it was, when nothing is stored.
template <class Value> void kiv_W(const QString& section, const QString& key, Value value) {
    Remembered(section, {{key, value}}).write();
}
inline void kiv_W(const QString& section, const QString& key, const char* text) {
    kiv_W(section, key, QString(text));
}
template <class Value> bool kiv_R(const QString& section, const QString& key, Value& value) {
    return Remembered(section, {{key, value}}).read();
}
