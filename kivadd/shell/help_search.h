#pragma once

#include "kivadd/export.h"

#include <QRegularExpression>

// What is looked for in the help, however it is written there: the pages use the words of the screen, and not
// everybody's. Found are all words that are typed between blanks.
class KIVADD_API HelpSearch {
public:
    explicit HelpSearch(const QString& typed = {});

    struct Place {
        int begin, end;
    };
    bool isEmpty() const { return words.empty(); }
    bool hasAll(const QString& text) const;
    std::vector<Place> places(const QString& text) const; // of each word

private:
    std::vector<QRegularExpression> words;
};

// Chinese is typed without blanks, and most of its words have two letters: "滑鼠右鍵" becomes "滑鼠 右鍵".
KIVADD_API QString withBlanks(const QString& typed);
