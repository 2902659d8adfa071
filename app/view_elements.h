#pragma once

#include "app/entity_picture.h"

#include <Graphic3d_ArrayOfPrimitives.hxx>
#include <Graphic3d_Aspects.hxx>
#include <OpenGl_PrimitiveArray.hxx>
#include <OpenGl_Workspace.hxx>
#include <Prs3d_Presentation.hxx>

// What is drawn in other ways than Open CASCADE knows.

// Of 0xRRGGBB, as strong as this and on that much white.
Quantity_Color colourOf(unsigned rgb, double strength = 1, double base = 0);

Handle(Graphic3d_ArrayOfPrimitives) trianglesOf(const Surface& surface);
Handle(Graphic3d_ArrayOfPrimitives) segmentsOf(const std::vector<AcGePoint3d>& ends);

// Panes of glass of one colour. Each tints what is behind it, and adds a little light of its own, so that it
// is seen before a dark ground. It doesn't matter in which order panes are drawn that stand behind each
// other.
void drawGlass(Prs3d_Presentation& presentation, unsigned colour, const Surface& panes);

// Edges of parts that are hardly larger than this. From afar they would only be specks.
void drawFineLines(Prs3d_Presentation& presentation, const Handle(Graphic3d_Aspects) & aspect,
                   const std::vector<AcGePoint3d>& ends, double size);

// For elements: how large a pixel is in the drawing, what draws an array, and how a presentation takes one.
double pixelSize(OpenGl_Workspace& workspace);
OpenGl_PrimitiveArray* drawable(const Handle(Graphic3d_ArrayOfPrimitives) & array);
void addElement(Prs3d_Presentation& presentation, const Handle(Graphic3d_Aspects) & aspect,
                OpenGl_Element* element, const AcDbExtents& box); // owns it from now on
