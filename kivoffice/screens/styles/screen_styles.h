#pragma once

#include "kivadd/shell/record_file.h"
#include "kivoffice/export.h"

#include <optional>

// A style is a named set of sizes from which a new screen starts. "FsStyle.dat" has a line for each: its
// name, its design way and the sizes, with tabs between them.

KIVOFFICE_API QStringList tabbedFields(const QString& line); // trimmed; empty ones don't count
inline const RecordFile kStyleFile{
    .name = "FsStyle.dat",
    .isRecord = [](const QString& line) { return tabbedFields(line).size() >= 2; },
    .keyOf = [](const QString& line) { return tabbedFields(line).first(); }};
inline const QString kRegularSeries = "常規系列";      // the one style whose line has the short form
inline const QString kMultiUnitWay = "多單元同時設計"; // a whole run is one part
inline const QString kSingleUnitWay = "單個單元設計";  // each screen is a part, and columns join them
inline constexpr int kStyleNameWidth = 29;             // a screen stores no more

// FromLine leaves the record as it is, and gives false, for a line of the other form.
struct tagFS_RegStyleData {
    double kickH = 100;
    int stripFlag = 1;
    double glassFrameThick = 30;
    double connectorThick = 15;
    double topEdgeThick = 30;
    int topEdgeStyle = 0; // 1: a section that the user draws
    int arcDiv = 8;
    double thick = 50;
    double footH = 0;

    bool FromLine(const QString& line);
    QString ToLine(const QString& name, const QString& way) const;
};

struct tagFS_StyleData {
    double kickH = 105;
    double topEdgeThick = 15;
    int topEdgeStyle = 0;
    int arcDiv = 8;
    double thick = 50;
    double panelGap = 16;
    double footH = 25;
    double topAlThick = 28;
    int twoSided = 0;
    double glassFrameThick = 40;
    double glassGroove = 5;
    int glassPerLevel = 1;
    double sideAllow = 0; // older lines end before it

    bool FromLine(const QString& line);
    QString ToLine(const QString& name, const QString& way) const;
};

// The first line of that form, name (whatever its case) and way. These warn when the file is missing.
std::optional<tagFS_RegStyleData> findRegularStyle(const QString& name);
std::optional<tagFS_StyleData> findStyle(const QString& name, const QString& way);
QStringList singleUnitStyles(); // their names
