#pragma once

#include <QString>

// Names one item of the hardware catalogue (名稱, 代號, 規格).
struct tagHwLabel {
    QString m_partname;
    QString m_partno;
    QString m_styleno;

    bool operator==(const tagHwLabel&) const = default;
    QString text() const { return (m_partname + ' ' + m_partno + ' ' + m_styleno).simplified(); }
};
