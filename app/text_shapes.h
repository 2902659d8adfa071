#pragma once

#include <TopoDS_Shape.hxx>

#include <vector>

class AcDbText;
class AcGeMatrix3d;

// What counts as a text's height in the size of the font: between Latin capitals and Chinese characters.
constexpr double kLetterHeight = 80;

// The strokes of a text's characters as flat faces in the size of the font, from the origin to the right.
// Null for an empty text.
TopoDS_Shape textShape(const AcDbText& text);
// The letters of a text that leave a trace, and how far right of its point each begins, in the size of the
// font.
struct PlacedLetter {
    char32_t letter;
    double x;
};
std::vector<PlacedLetter> lettersOf(const AcDbText& text);
// Puts the strokes where the text stands.
AcGeMatrix3d textPlace(const AcDbText& text);
