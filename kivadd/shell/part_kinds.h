#pragma once

// Kinds that parts tell each other by number. The numbers stand in drawings.
namespace Kiv {

// The outline of a board, or its section.
enum class Board_Style : int {
    Rectangle = 0,
    Circle = 1,
    OneRadius = 2, // older form of FilletRect with one radius
    BossDesk = 3,  // curved executive desk top
    Ellipse = 4,
    PillarSide = 5, // side board of a desk leg
    OldRandom = 6,  // older form of Random
    Handle = 7,     // door with a handle groove at its top edge
    HwithGlass = 8, // the same with a glass panel
    RandomSect = 9, // a drawn section swept across the board
    HandleDown = 10,
    FilletRect = 11,
    Random = 12, // a drawn outline
    Dwg = 13,    // a drawing of the library
};

// How a part opens.
enum class MobileStyle : int { Fixed = 0, Turns = 1, Slides = 2 };

// What a board is made of, as far as it is shown: glass and mirrors get marks.
enum class Board_MatStyle : int { Wood = 0, Glass = 1, Metal = 2, Plastic = 3, Mirror = 4 };

// The edge of a hinged door that carries the hinges; it also gives the way the door opens.
enum class DoorOpenStyle : int { Left = 1, Right = 2, Up = 3, Down = 4 };

// How a hinged door lies against the carcass.
enum class DoorFixStyle : int { Inset = 1, FullOverlay = 2, HalfOverlay = 3 };

} // namespace Kiv
