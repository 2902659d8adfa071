#pragma once

// The result of a SELECT. It is read whole, so it locks nothing and doesn't follow later changes.
//
//     CDBRecordset rows(db, "SELECT * FROM Hinge WHERE [規格] = ?", {size});
//     for (; !rows.IsEOF(); rows.MoveNext())
//         sum += rows["價格"].GetAsDouble();
//
// Rows are changed through the database, by their Id.

#include "platform/sql/connection.h"

#include <deque>

// One value, with the type of its column.
class CDBField {
public:
    enum class Type { Unbound, Bool, Long, Double, Date, Text, Binary };

    explicit CDBField(Type type = Type::Unbound, QVariant value = {})
        : kind(type), content(std::move(value)) {}

    Type type() const { return kind; }
    bool isNull() const { return content.isNull(); }
    const QVariant& value() const { return content; } // to be bound

    // NULL is 0 or empty. A text counts as the number that it begins with, in a column of numbers only where
    // that is all it says; yes and no read as "是" and "否".
    int GetAsInt() const;
    double GetAsDouble() const;
    QString GetAsString() const;
    QByteArray GetLongBinary() const;

    // For a binary field the text names the file to load: false, and no change, when that can't be read.
    bool SetFromString(const QString& text);
    void SetFromInt(int number);

private:
    Type kind;
    QVariant content;
};

class CDBRecordset {
public:
    explicit CDBRecordset(CDatabase& database);
    CDBRecordset(CDatabase& database, const QString& sql, const QVariantList& values = {},
                 SqlCaller = SqlCaller::current());

    // The first row is the current one. A statement that fails has neither rows nor columns.
    bool OpenSql(const QString& sql, const QVariantList& values = {}, SqlCaller = SqlCaller::current());
    bool IsOpen() const { return GetFieldCount() > 0; }
    void Close();

    int GetRecordCount() const { return rowCount; }
    bool IsEOF() const { return current < 0 || current >= rowCount; }
    void MoveNext() { ++current; }

    // Columns are found whatever the case. Their names are in capitals; a second NAME is NAME2.
    int GetFieldCount() const;
    int GetFieldIndex(const QString& name) const; // -1 when there is none
    QString GetFieldName(int column) const;
    QString declaredName(int column) const; // as the database writes it
    CDBField blankField(int column) const;  // NULL, of the column's type

    // What the result doesn't have is NULL.
    const CDBField& at(int row, int column) const;
    const CDBField& GetField(int column) const { return at(current, column); }
    const CDBField& operator[](const QString& name) const { return GetField(GetFieldIndex(name)); }

    bool SaveLongBinaryToFile(const QString& name, const QString& path) const; // a failure keeps the old file

    // For other modules; nothing here calls these.
    bool IsTextField(const QString& name) const;
    bool IsBitField(const QString& name) const;

    struct Columns;

private:
    bool hasColumn(int column) const;

    CDatabase* database;
    std::shared_ptr<const Columns> columns;
    std::deque<CDBField> fields; // row after row; it grows without moving them
    int rowCount = 0, current = 0;
};

// The name after "FROM", in capitals and without its quotes.
QString GetTableNameFromSql(const QString& sql);
