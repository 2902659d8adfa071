#pragma once

#include "kivadd/export.h"

#include <QRegularExpression>

// What is looked for in the help, however it is written there: the pages use the words of the screen, and not
// everybody's. A word is what is typed between blanks.
class KIVADD_API HelpSearch {
public:
    explicit HelpSearch(const QString& typed = {});

    struct Place {
        int begin, end;
    };
    bool isEmpty() const { return words.empty(); }
    void weigh(const QStringList& texts);                 // a word that few of them have tells more
    int weightIn(const QString& text) const;              // of the words that it has
    std::vector<Place> places(const QString& text) const; // of each word

private:
    struct Word {
        QRegularExpression pattern;
        int weight = 1;
    };
    std::vector<Word> words;
};

// Chinese is typed without blanks. This parts the words that the search knows; the rest goes in pairs, as
// most words have two letters: "刪除板子" becomes "刪除 板子", and "五金件" "五金 金件".
KIVADD_API QString withBlanks(const QString& typed);
