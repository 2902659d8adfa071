#pragma once

// The sizes of an office desk. Number 1 and "z" are the main desk, number 2 and "f" its return; "gb" is a
// top, "pb" a side, "bb" a back.
struct tagDeskData {
    bool Style = false; // it has a return
    double Width1 = 1800;
    double Height1 = 736;
    double Depth1 = 900;
    double Width2 = 1600;
    double Height2 = 614;
    double Depth2 = 460;
    double TotalDepth = 2000;

    double zgbFrontExt = 50; // how far the top stands out over the sides
    double zgbBackExt = 50;
    double zgbLeftExt = 64;
    double zgbRightExt = 64;
    double gbThickness = 36;
    double pbThickness = 36;
    double bbThickness = 36;
    double zbbHeight = 530;
    double zbbIndent = 150; // from the rear edge of the sides

    int AlignLeft = 1; // 1: the return stands on the left
    double fgbFrontExt = 16;
    double fgbBackExt = 16;
    double fgbSideExt = 12;
    double fbbWidth = 1200;
    double fbbHeight = 450;
    double fbbIndent = 5;
};

// The wizard, which begins with the sizes of the last desk. False when the user cancels.
bool askForDesk(tagDeskData& desk);
