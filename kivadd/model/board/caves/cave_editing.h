#pragma once

// What the commands for caves and mill caves share with the editing of a single one.

#include "kivadd/boardshape/cave_records.h"
#include "kivadd/shell/remembering_dialog.h"
#include "platform/drawing/ids.h"

#include <optional>

class Board;

// The properties of new caves (make mode) or of one cave. The caller presets the members.
class CModCaveDlg : public RememberingDialog {
public:
    explicit CModCaveDlg(bool make);
    void onInit() override;
    void onOk() override;

    bool addGlass = false;
    bool remove = true; // the cave; in make mode the line that the user drew
    double depth = 12;
    bool onFront = true;
    bool through = false;
    bool relocate = false; // the user moves the base line
    bool reselect = false; // the user picks another base line
    const bool make;

private:
    Remembered remembered() override;
    void showEnabled();
};

// Those of the picked entities that can be base lines.
AcDbObjectIdArray CollectCaveBaseLines(const AcDbObjectIdArray& picked);
// Tells the user how many of the lines and blocks that he picked weren't used, if some lines were.
void tellUnused(const AcDbObjectIdArray& picked, const AcDbObjectIdArray& used);

// Joint extents in x and y. False when the list is empty or its first entity can't be opened.
bool GetLinesExtents2d(const AcDbObjectIdArray& lines, AcGePoint3d& lowerLeft, double& width, double& height);

// Lays a new base line onto the face of an old one, with the same lower left corner.
bool RelocateCaveLine(const Curve& oldLine, const CaveFace& face, Curve& newLine);

// The lines of a board's caves stand in the drawing while this lives, for the user to pick, and the board is
// hidden. They are known by the places of their caves in the list.
class ShownLines {
public:
    ShownLines(Board& board, const std::vector<tagBDCaveData>& caves);
    // The paths of the grooves (kind 0) or those of the decorative lines
    ShownLines(Board& board, const std::vector<tagMillCaveData>& caves, int kind);
    ~ShownLines();
    ShownLines(const ShownLines&) = delete;
    ShownLines& operator=(const ShownLines&) = delete;

    std::optional<size_t> pickOne(const QString& prompt, AcGePoint3d& at) const;
    std::vector<size_t> pickSome(const QString& prompt) const;
    std::vector<size_t> among(const AcDbObjectIdArray& picked) const;

    AcDbObjectId operator[](size_t place) const { return lines[place]; }
    void replace(size_t place, const Curve& line);
    // The user moves one, beginning at a point of the current coordinate system.
    void move(size_t place, const AcGePoint3d& from, Curve& moved) const;

private:
    Board& board;
    AcDbObjectIdArray lines; // null for a cave of the other kind
    // The other lines of mill caves. Nobody sees them, but scripts pick by counting the drawing's entities.
    AcDbObjectIdArray unseen;
};

// The user picks the section of a mill cave in the drawing or, with "D", takes one from the library. False
// when he cancels.
bool PickMillSection(AcDbObjectId& section, AcGePoint3d& base, int kind);
