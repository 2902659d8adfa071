#pragma once

#include <QStringList>

// The pages of a help file. That is a folder with the file's name in one of the installed folders; the pages
// that the user has put there himself come before the program's own.
class HelpPages {
public:
    explicit HelpPages(const QString& file); // "KivOnLine.chm"

    QString find(const QString& page) const; // its path; empty when there is none
    // A topic is a dialog's class or a command. Its page may come with a place on it: "Tools.htm#HideBoard".
    bool isTopic(const QString& name) const;
    QString pageOf(const QString& topic) const; // empty when it isn't there
    QString contents() const;                   // the name of the page that lists the others; empty likewise
    QString text(const QString& page) const;
    QByteArray bytes(const QString& file) const; // of a picture

private:
    QStringList folders;
    struct Topic {
        QString name, page;
    };
    std::vector<Topic> topics;
};
