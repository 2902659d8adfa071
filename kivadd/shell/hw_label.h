#pragma once

#include <QString>

// Names one item of the hardware catalogue (名稱, 代號, 規格).
struct tagHwLabel {
    QString m_partname;
    QString m_partno;
    QString m_styleno;
};
