#pragma once

class QIcon;
class QPainter;
class QSize;

// What the edge dialogs show of profiles and joints.

// A board's edge with the band's section on it, and its sizes by name.
void paintSealProfile(QPainter& painter, QSize size, int kind);
const QIcon& sealKindIcon(int kind); // the section alone; nothing for no band

// The band, the board and the groove between them.
void paintEdgeJoint(QPainter& painter, QSize size, int type);
