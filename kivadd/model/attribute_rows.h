#pragma once

#include "kivadd/model/furniture_part.h"

#include <functional>

// What copying a row does to another part: a function that takes it as a part of some class.
//
//     [this](Board& to) { to.SetBdStyle(style, styleData); }
//
// Parts of other classes are passed over, and so are those that aren't of the class `takers`.
class CopyTo {
public:
    CopyTo() = default;
    template <class Function> CopyTo(Function copy) : CopyTo(std::function(std::move(copy))) {}
    template <class Function>
    CopyTo(Function copy, const RuntimeClass& takers) : CopyTo(std::function(std::move(copy)), takers) {}
    template <class Part>
    CopyTo(std::function<void(Part&)> copy, const RuntimeClass& takers = Part::GetThisClass())
        : takers(&takers),
          copy([copy = std::move(copy)](FurniturePart& target) { copy(static_cast<Part&>(target)); }) {}

    explicit operator bool() const { return bool(copy); }
    bool isFor(const RuntimeClass& parts) const { return parts.isDerivedFrom(*takers); }
    // False for a part that is passed over.
    bool operator()(FurniturePart& target) const {
        const bool takes = isFor(target.GetRuntimeClass());
        if (takes)
            copy(target);
        return takes;
    }

private:
    const RuntimeClass* takers = nullptr;
    std::function<void(FurniturePart&)> copy;
};

// One property of a part, as the attribute editor shows it, with what the editor's three buttons do. It is
// known by its label, also to derived classes and scripts; its place may change.
struct AttributeRow {
    QString label;
    QString value;
    QString allowed; // for modify, copy and extract, "E" for allowed and "D" for not
    std::function<void()> modify = {};
    CopyTo copy = {}; // only changes the object: all rows are copied, then the target is rebuilt
    std::function<void()> extract = {};
};

// In place of what is allowed: the list doesn't show the row, but it works for whoever names it.
inline const QString kNotShown;

inline const QString kPartNameRow = QStringLiteral("零件名稱"), kPartNoRow = QStringLiteral("零件代號"),
                     kMaterialKindRow = QStringLiteral("材料類型"), kShapeRow = QStringLiteral("板樣式");

// For a class that changes a row of its base. The row has to be there.
KIVADD_API AttributeRow& rowNamed(std::vector<AttributeRow>& rows, const QString& label);
// For a class whose rows belong before one of its base's, not at the end.
KIVADD_API void insertBefore(const QString& label, std::vector<AttributeRow>& rows,
                             const std::vector<AttributeRow>& own);
