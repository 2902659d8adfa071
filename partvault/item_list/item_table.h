#pragma once

#include "partvault/catalogue/catalogue.h"
#include "partvault/catalogue/kinds.h"

#include <QAbstractTableModel>

// Which rows and columns of a table of the catalogue.
struct ItemQuery {
    QString table;
    SqlCondition where; // empty: all rows
    QStringList fields; // empty: all of them; `Id` must be one
};

// The rows of one table as a list shows them. They are read once, so painting asks the database nothing. Each
// change is written at once, to the row with that Id, and shows only if the database took it.
class PARTVAULT_API ItemTable : public QAbstractTableModel {
public:
    static constexpr int kNoId = -1;
    static inline const QString kToBeTyped = QStringLiteral("請輸入");

    enum class Editing {
        Number,
        Text,  // typed, or taken from another row
        Choice // "是" or "否", or a name from the column's code list
    };

    explicit ItemTable(CDatabase& database) : database(database) {}

    // The columns stay if the table is the same; true when they are new.
    bool load(const ItemQuery& query);
    void clearRows();

    int idAt(int row) const;
    int rowOf(int id) const;
    QString fieldText(int id, const QString& field) const; // as it is stored
    bool reread(int id);                                   // somebody else may have changed or deleted it

    bool store(int id, const QString& field, const QString& text);
    // These give the Id of the new row, which stands last.
    int add(const SqlRow& values);
    int copy(int id); // with a specification that is still to be typed
    void remove(int id);

    Editing editing(int column) const;
    QStringList choices(int column) const;
    bool isYesNo(int column) const;
    QString title(int column) const { return columns[column].title; }

    bool readOnly = false;
    bool uniqueLabels = false; // no edit may give two rows the same name, code and specification

    int rowCount(const QModelIndex& parent = {}) const override;
    int columnCount(const QModelIndex& parent = {}) const override;
    QVariant headerData(int column, Qt::Orientation orientation, int role) const override;
    QVariant data(const QModelIndex& cell, int role) const override;
    Qt::ItemFlags flags(const QModelIndex& cell) const override;
    bool setData(const QModelIndex& cell, const QVariant& shown, int role) override;
    void sort(int column, Qt::SortOrder order) override; // coded columns by their codes

private:
    using Record = std::vector<CDBField>;
    struct Code {
        QString code, name;
    };
    struct Field {
        QString title;
        CDBField::Type type;
        const HwColumn* record = nullptr;       // null for what no record has
        std::optional<std::vector<Code>> codes; // of a coded column
    };

    void replaceColumns(const CDBRecordset& result);
    void readCodeLists();
    int columnOf(const QString& field) const;
    CDBRecordset select(const SqlCondition& where) const;
    std::optional<Record> read(int id) const;
    QString shownText(const Record& record, int column) const;
    std::optional<QString> storedText(int column, const QString& shown) const;
    bool CheckDuplicate(int id, const QString& field, const QString& text) const; // false: there is one

    CDatabase& database;
    ItemQuery query;
    std::vector<Field> columns;
    int idColumn = -1;
    std::vector<Record> records;
};
