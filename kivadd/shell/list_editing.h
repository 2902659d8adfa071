#pragma once

#include "kivadd/export.h"
#include "platform/dialogs/dialog.h"

// What the dialogs that keep a list have in common.

// Asks whether the selected row is really to go, with which so many records go. Gives its place, or -1 when
// none is selected or it stays.
KIVADD_API int rowToDelete(const Dialog& dialog, ControlId list, int recordsOfIt = 0);
// The same where several can be selected: their places, the last one first, or none.
KIVADD_API std::vector<int> rowsToDelete(const Dialog& dialog, ControlId list);

// Removes a row and selects another: the one that takes its place (or the last), or the one before (or the
// first).
enum class ThenSelect { Next, Previous };
KIVADD_API void deleteRow(Dialog& dialog, ControlId list, int row, ThenSelect then = ThenSelect::Next);

// Moves the selected row up (-1) or down (1). Gives the place that it left, or -1 when nothing moved.
KIVADD_API int moveSelectedRow(Dialog& dialog, ControlId list, int step);

// Files keep their fields apart with '^'. False, after a warning, when a text holds one.
KIVADD_API bool fitForField(const QStringList& texts);

// Keeps the names by which records are grouped: libraries, types, classes, schemes. A dialog lays out
// nameList() and its buttons, and says what renaming and deleting do to its records, and how many there are.
// The caller fills the two members, and takes them back after OK.
class KIVADD_API NameListDialog : public Dialog {
public:
    QStringList names;
    QString selected;

    void onInit() override;
    void onOk() override;
    bool hasUnsaved() const override { return rows(kNames) != namesAtStart; }

protected:
    static constexpr int kNames = 1054;

    // Caption and label are those of the question for a name.
    NameListDialog(int number, const QString& title, QString caption, QString label);

    Control nameList();
    bool askForNewName(QString& name); // false for an empty one and one that is taken
    void addName();
    void renameSelected();
    void deleteSelected();

    // False leaves the list as it is.
    virtual bool onRename(const QString& from, const QString& to) = 0;
    virtual bool onDelete(const QString& name) = 0;
    virtual int countOf(const QString& name) const = 0;
    virtual bool isFixed(const QString&) const { return false; } // built in: not given, renamed or deleted

    int longestName = -1; // a longer one is cut; -1: there is no limit

private:
    QString caption, labelText;
    QStringList namesAtStart; // as the list sorts them
};
