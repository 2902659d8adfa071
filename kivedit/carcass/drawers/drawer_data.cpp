#include "kivedit/carcass/drawers/drawer_data.h"

Remembered DrawerData::remembered() {
    return {"CMakeDrawerDlg",
            {{"m_FaceStyle", m_FaceStyle},
             {"m_h2", m_h2},
             {"m_innerface", m_innerface},
             {"m_Front_H", m_Front_H},
             {"m_Face_L", m_Face_L},
             {"m_Face_W", m_Face_W},
             {"m_Face_H", m_Face_H},
             {"m_Left_L", m_Left_L},
             {"m_Left_W", m_Left_W},
             {"m_Left_H", m_Left_H},
             {"m_h1", m_h1},
             {"m_Back_H", m_Back_H},
             {"m_outback", m_outback},
             {"m_Back_Offset", m_Back_Offset},
             {"m_floorsupport", m_floorsupport},
             {"m_Floor_H", m_Floor_H},
             {"m_Slot_Depth", m_Slot_Depth},
             {"m_L_clear", m_L_clear},
             {"m_H_clear", m_H_clear},
             {"m_JQT_num", m_JQT_num},
             {"m_JQT_Jb", m_JQT_Jb},
             {"m_JQT_Ydir", m_JQT_Ydir},
             {"m_JQT_D1", m_JQT_D1},
             {"m_JQT_D2", m_JQT_D2},
             {"m_JQT_D3", m_JQT_D3},
             {"m_JQT_W", m_JQT_W},
             {"m_JQT_H", m_JQT_H}}};
}

void DrawerData::ReadDataFromFile() {
    remembered().read();
    m_FaceStyle = std::clamp<int>(m_FaceStyle, 0, stylesIn(kHandleFronts).size());
    m_JQT_num = std::clamp(m_JQT_num, 0, kMostStrips);
    m_JQT_Ydir = m_JQT_Ydir != 0;
}

void DrawerData::WriteDataToFile() { remembered().write(); }
