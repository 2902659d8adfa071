#pragma once

#include "app/looks.h"

#include <Graphic3d_Aspects.hxx>
#include <Prs3d_Presentation.hxx>

// Shows the letters of texts, those of one colour. From afar each is a dash, and only what can be read gets
// its strokes: a drawing may hold millions of letters, a screen has room for some ten thousand.
void drawLetters(Prs3d_Presentation& presentation, const Handle(Graphic3d_Aspects) & aspect,
                 std::vector<std::shared_ptr<const Look>> looks, const Paint& paint);
