#pragma once

#include <compare>
#include <QString>
#include <vector>

class AcDbDatabase;
struct ObjectSlot;

// Names an object of a drawing for as long as the drawing is open; copying it is free. An id stays valid
// when its object is erased, and names it again after an undo.
class AcDbObjectId {
public:
    AcDbObjectId() = default;
    explicit AcDbObjectId(ObjectSlot* slot) : slot(slot) {}

    bool isNull() const { return !slot; }
    bool isErased() const; // also true for a null id
    AcDbDatabase* database() const;
    QString handle() const; // hexadecimal text, as it is written to files

    friend bool operator==(AcDbObjectId, AcDbObjectId) = default;
    friend auto operator<=>(AcDbObjectId, AcDbObjectId) = default;

    ObjectSlot* slot = nullptr; // for the database only
};

using AcDbObjectIdArray = std::vector<AcDbObjectId>;

template <> struct std::hash<AcDbObjectId> {
    size_t operator()(AcDbObjectId id) const noexcept { return std::hash<ObjectSlot*>()(id.slot); }
};
