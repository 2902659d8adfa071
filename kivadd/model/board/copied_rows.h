#pragma once

#include "kivadd/model/attribute_rows.h"

#include <map>

// Gives a part what the rows of another one show; it isn't rebuilt. False when it takes none of them.
bool copyRowsTo(FurniturePart& part, const std::vector<AttributeRow>& rows);

// What boards haven't taken of the rows that were copied to them: flat and bent ones exchange few, an outline
// may decide on its size, and not every board can have a handle.
class UntakenRows {
public:
    // Once the rows were copied, maybe with another name. Parts that are no boards are passed over. A board
    // whose new thickness doesn't fit its sheets is named at once.
    void look(const FurniturePart& from, FurniturePart& to, const QString& formerName,
              const std::vector<AttributeRow>& rows);
    void tell() const; // the user, in one line for all boards that lack the same

private:
    std::map<QString, QStringList> boards; // their names, by the labels of the rows
};
