#pragma once

#include <QSize>
#include <QStringList>

#include <vector>

// A table for the office, written as an .xlsx file that prints well on A4.
struct Workbook {
    // Only in columns of numbers and money does a cell become a number, and only one that is nothing else.
    // The headings of sizes, which are texts such as "600x400x18", and of money name their unit. A cell of a
    // picture column names the picture's file.
    enum Content { Text, Size, Number, Money, Picture };
    struct Column {
        QString title;
        Content content = Text;
    };

    struct Row {
        enum Kind {
            Item,    // ruled cells
            Heading, // its cells, joined, across the table, on a tint
            Remark,  // the same in plain small letters, folded into lines: more about the item above
            Sum,     // bold; the first cell's text takes the empty cells to its right
        };
        QStringList cells; // missing ones are empty; more than there are columns get columns without a title
        Kind kind = Item;
    };

    QString title;
    QStringList notes; // lines between the title and the table
    std::vector<Column> columns;
    std::vector<Row> rows;
    QSize pictureSize{100, 100}; // pixels; a picture keeps its proportions within them
    QString subject;             // stands on every page beside the date: whose list it is

    // Columns by their place. Titles may be more or fewer: the user chooses them.
    void setColumns(const QStringList& titles, const std::vector<Content>& contents);
    void addSum(const QString& label, int column, double amount); // a Sum row, rounded to cents
};

// The file is replaced whole or not at all.
bool writeWorkbook(const Workbook& book, const QString& path);

// A report leaves its lines in a text file and opens a template, a workbook whose macros read them. Where
// the template isn't installed, a reader stands in for it.
struct TemplateStandIn {
    QString templateName; // "pmq.xls"
    QString file;         // "C:\\Price.lst"
    Workbook (*read)(const QStringList& lines) = nullptr;
    // The file's first line is where to save the workbook, or "null". The reader isn't given it.
    bool beginsWithPath = true;
};
void registerStandIn(const TemplateStandIn& standIn);
const TemplateStandIn* standInFor(const QString& templateName); // none for a template that is installed

// Lives while a list is made that isn't the drawing's: its pages then name what it is about.
class ListSubject {
public:
    explicit ListSubject(const QString& name); // an empty one leaves the drawing's
    ~ListSubject();
    ListSubject(const ListSubject&) = delete;
};

// Writes the workbook from its file and names it on the command line. Gives its path; empty after a message.
QString runStandIn(const TemplateStandIn& standIn);
