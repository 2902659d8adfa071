#pragma once

#include "kivadd/boardshape/style_table.h"
#include "kivadd/shell/settings_store.h"
#include "kivedit/export.h"

#include <algorithm>

// How a drawer is put together. The wizard edits it, and it is kept from one drawer to the next.
struct KIVEDIT_API DrawerData {
    static constexpr unsigned kHandleFronts = kDrawerFronts | kHandleDoors;
    static constexpr int kMostStrips = 3;

    // What is not stored stays as it is.
    void ReadDataFromFile();
    void WriteDataToFile();

    // The front, and the board that may stand behind it
    int m_FaceStyle = 0; // plain, then the styles of kHandleFronts
    double m_Face_L = 300;
    double m_Face_W = 300;
    double m_Face_H = 18;
    double m_h2 = 23; // from the front's lower edge to the groove, or to a floor that carries the sides
    bool m_innerface = false;
    double m_Front_H = 18;

    // Both sides: depth, height, thickness
    double m_Left_L = 450;
    double m_Left_W = 130;
    double m_Left_H = 18;
    double m_h1 = 12; // from their lower edge to the groove

    // The back covers the ends of the sides, or stands between them, so far before their ends.
    bool m_outback = false;
    double m_Back_H = 18;
    double m_Back_Offset = 0;

    // The floor carries the sides, or lies in grooves with some play in depth and width.
    bool m_floorsupport = false;
    double m_Floor_H = 3;
    double m_Slot_Depth = 7;
    double m_L_clear = 0.5;
    double m_H_clear = 0;

    // Strips under the floor: spread evenly, or D1 to the first and D2, D3 from one to the next
    int m_JQT_num = 0;
    bool m_JQT_Jb = true;
    int m_JQT_Ydir = 0; // 0 across, 1 from front to back
    double m_JQT_D1 = 100;
    double m_JQT_D2 = 100;
    double m_JQT_D3 = 100;
    double m_JQT_W = 30;
    double m_JQT_H = 8;

    double floorInGroove() const { return m_Slot_Depth - m_L_clear; }
    // Heights above the lower edge of the sides: of the floor's lower face, and of what hangs lowest
    double underFloor() const { return m_floorsupport ? -m_Floor_H : m_h1 + m_H_clear; }
    double lowest() const { return std::min(0.0, underFloor() - (m_JQT_num > 0 ? m_JQT_H : 0)); }
    // From the front's lower edge to that of the sides
    double liftOfSides() const { return m_h2 + (m_floorsupport ? m_Floor_H : -m_h1); }

private:
    Remembered remembered();
};
