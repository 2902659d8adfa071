#pragma once

#include <TopoDS_Shape.hxx>

class AcDbText;
class AcGeMatrix3d;

// The strokes of a text as flat faces in the size of the font, and the matrix that puts them where the text
// stands. Null for an empty text.
TopoDS_Shape textShape(const AcDbText& text, AcGeMatrix3d& place);
