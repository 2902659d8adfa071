#pragma once

// What the renderer's files have in common: a header line, then one record a line with '^' between its
// fields.

#include "kivadd/material/material_records.h"
#include "platform/geometry/points.h"

#include <QStringList>

#include <optional>

class GeneralBoard;

// Asks for a file and gives its lines behind the header. Says so when it is no such file.
std::optional<QStringList> openExchangeFile(const QString& filter, const QString& header);

// Older programs wrote some names in the characters of another code page. Gives what they meant.
QString readableName(QString name);

// One line, its names readable. A field that holds no number counts as 0.
class ExchangeRecord {
public:
    explicit ExchangeRecord(const QString& line);

    int size() const { return int(fields.size()); }
    QString text(int field, int longest = 59) const {
        return readableName(fields.value(field)).left(longest);
    }
    double number(int field) const;
    int integer(int field) const;
    AcGePoint3d point(int first) const { return {number(first), number(first + 1), number(first + 2)}; }
    std::vector<AcGePoint3d> pointsFrom(int first) const; // to the end of the line; measures or none

    // Whether the numbers from `first` up to `end` can be sizes and places. One board that lies beyond all
    // measure would take the others out of sight.
    bool areMeasures(int first, int end) const;

    // Three sizes and four frame points, one after the other. False when they are no measures, or when the
    // points span no space.
    bool giveSizeAndFrame(int first, GeneralBoard& board) const;

private:
    QStringList fields;
};

// Our boards have right-handed frames. One that hasn't, counts its length from the other end from now on; it
// keeps its place, its front and its bands. True when that was needed.
bool makeRightHanded(GeneralBoard& board);

tagBdMaterial importedMaterial(const QString& name, const QString& type, double thickness);

// Builds the board with this outline, which lies in the world and is seen along the board's thickness.
bool buildWithOutline(GeneralBoard& board, const std::vector<AcGePoint3d>& outline);
