#pragma once

#include <QString>

// Questions and standard windows. In a script a message with a single button is printed and closes by itself;
// the others are answered by the next line.

enum class Icon { None, Information, Warning, Stop, Question };
enum class Buttons { Ok, OkCancel, YesNo, YesNoCancel };
enum class Answer { Ok, Cancel, Yes, No };

Answer messageBox(const QString& text, Buttons buttons = Buttons::Ok, Icon icon = Icon::Warning,
                  const QString& title = {});
inline bool askYesNo(const QString& text) {
    return messageBox(text, Buttons::YesNo, Icon::Question) == Answer::Yes;
}
// Asks before something is lost; Enter keeps it. A script may leave it unanswered, and goes on.
bool askBeforeLoss(const QString& text);

// Each of these gives false, and leaves the value alone, when the user cancels.

// filter: "圖形 (*.dwg);;所有文件 (*)". path proposes a name and takes the chosen one.
bool chooseFileToOpen(QString& path, const QString& filter, const QString& title = {});
bool chooseFileToSave(QString& path, const QString& filter, const QString& extension,
                      const QString& title = {}); // asks before it replaces a file
// For a file that is added to, and begun when there is none.
bool chooseOldOrNewFile(QString& path, const QString& filter, const QString& extension);
bool chooseFolder(QString& path, const QString& title = {});

// A colour of the drawing: 1 to 255, and 0 (by block) and 256 (by layer) where they are allowed.
bool acedSetColorDialog(int& colour, bool byBlockAndLayer);
unsigned drawingColour(int colour); // as 0xRRGGBB on a dark background
