#pragma once

#include <TopoDS_Shape.hxx>

class AcDbText;
class AcGeMatrix3d;

// The strokes of a text as flat faces in the size of the font. They depend on its characters and its
// horizontal mode only. Null for an empty text.
TopoDS_Shape textShape(const AcDbText& text);
// Puts the strokes where the text stands.
AcGeMatrix3d textPlace(const AcDbText& text);
