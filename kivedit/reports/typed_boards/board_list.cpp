#include "kivedit/reports/typed_boards/board_list.h"

#include "kivadd/shell/list_merge.h"
#include "kivadd/shell/text_files.h"
#include "platform/dialogs/messages.h"
#include "platform/editor/archive.h"
#include "platform/editor/paths.h"

#include <QFileInfo>

static constexpr char kBoardFileFilter[] = "(*.dat)";

static ListEntry entryOf(const VirtualBd& board) {
    return {(board.name + ' ' + board.partNo).trimmed(), archived(board)};
}

static QFileInfo boardFileInfo(const QString& name) { return QFileInfo(nativePath(name)); }

void BoardList::open(const QString& file) {
    // A bare name is looked for on the search path; it is saved where it was found.
    if (!acedFindFile(file, name))
        name = file;
    name = boardFileInfo(name).absoluteFilePath();
    const BoardFileState state = readBoardFile(name, boards);
    boardsAtStart = state == BoardFileState::Nothing ? TypedBoards() : boards;
    ofFile = int(boardsAtStart.size());
    const QString path = boardFileInfo(name).canonicalFilePath();
    unread.removeAll(path);
    if (state == BoardFileState::Refused || state == BoardFileState::Damaged)
        unread << path;
}

void BoardList::remove(const std::vector<int>& rows) {
    const bool hadSome = ofFile > 0;
    for (int row : rows) {
        boards.erase(boards.begin() + row);
        if (row < ofFile)
            --ofFile;
    }
    if (boards.empty() || (hadSome && ofFile == 0)) {
        boardsAtStart.clear();
        name.clear();
    }
}

bool BoardList::isChanged() const { return !std::ranges::equal(boards, boardsAtStart, {}, entryOf, entryOf); }

bool BoardList::askAndOpen() {
    QString file = name;
    if (!chooseFileToOpen(file, kBoardFileFilter))
        return false;
    open(file);
    return true;
}

Saving BoardList::save() { return !name.isEmpty() && mayReplace(name) ? saveTo(name) : saveAs(); }

Saving BoardList::saveAs() {
    QString file = name;
    do {
        if (!chooseFileToSave(file, kBoardFileFilter, "dat"))
            return Saving::Cancelled;
    } while (!mayReplace(file));
    return saveTo(boardFileInfo(file).absoluteFilePath());
}

bool BoardList::mayReplace(const QString& file) const {
    if (!unread.contains(boardFileInfo(file).canonicalFilePath()))
        return true;
    messageBox("文件 " + file + " 未能完整讀出，不能覆蓋。\n請另取一個文件名!");
    return false;
}

bool BoardList::takeOthersChanges() {
    TypedBoards theirs = boardsAtStart;
    if (QFileInfo(name).size() > 0 && readBoardFile(name, theirs) != BoardFileState::Read)
        return false;
    boards = mergedList(boardsAtStart, boards, theirs, entryOf);
    return true;
}

Saving BoardList::saveTo(const QString& file) {
    const WritingTurn turn;
    if ((file == name && !takeOthersChanges()) || !writeBoardFile(file, boards))
        return Saving::Failed;
    name = file;
    boardsAtStart = boards;
    ofFile = int(boards.size());
    return Saving::Done;
}
