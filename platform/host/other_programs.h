#pragma once

#include <QVariantMap>

#include <optional>

// How a module finds a program that runs beside this one, starts it and sends it a text. This system has
// neither a registry nor messages between windows, so no key and no window is found. What is asked for is
// written down with recordCall().
class OtherPrograms {
public:
    using Window = quint32;

    virtual ~OtherPrograms() = default;

    virtual std::optional<QVariantMap> registryKey(const QString& key); // its values, of the current user
    virtual bool exists(Window window);
    void start(const QString& program); // without a shell, and without waiting for it
    virtual void waitASecond();
    void maximise(Window window);
    void sendCopyData(Window window, int kind, int size, const QString& text);
};

OtherPrograms& otherPrograms();
void setOtherPrograms(OtherPrograms* programs); // null: those above

// The section view is a program of its own, and this system comes without it: the user is told so.
void GGenSectNew();
