#pragma once

#include "kivoffice/products/placed_products.h"

#include <QStringList>

#include <optional>

// A project's quotation is collected floor by floor and area by area in one text file, the statistics file.
// Below its header every line is one item: floor, area, quantity and the product, with '^' between them.
// Floors and areas are the same whatever their capitals.

inline constexpr char kStatisticsFilter[] = "家具統計數據文件(*.txt)";

struct tagQuoFlrArea {
    QString floor;
    QStringList areas;
};

// A line is written back as it was read, also one that means nothing to us.
struct StatisticsLine {
    explicit StatisticsLine(const QString& text);

    std::optional<tagUnionQuoData> item() const; // none when the line is too short

    QString text;
    QStringList fields;
};

struct KIVOFFICE_API QuotationStatistics {
    std::vector<tagQuoFlrArea> floors; // in the order in which the file names them first
    std::vector<StatisticsLine> lines;
    QStringList asRead; // below the header
    // The file is there but is something else, or can't be read. It has no floors then.
    bool refused = false;

    bool hasArea(const QString& floor, const QString& area) const;
    std::vector<tagUnionQuoData> LoadAreaItems(const QString& floor, const QString& area) const;
    void RemoveAreaLines(const QString& floor, const QString& area);
    // Appends lines and leaves `floors` alone.
    void addItems(const QString& floor, const QString& area, const std::vector<tagUnionQuoData>& items);

    // The areas that `floors` lists, in its order. The pointers hold until the lines change.
    struct Area {
        QString floor, name;
        std::vector<const StatisticsLine*> lines;
    };
    std::vector<Area> listedAreas() const;

    // What the file is to hold: the header, then every line, or only those of the listed areas in their
    // order.
    QStringList allLines() const;
    QStringList BuildStatisticsLines() const;
};

// A missing file is an empty one. One that is refused gives a warning.
KIVOFFICE_API QuotationStatistics ReadQuotationStatistics(const QString& file);
// False, without a message, leaves the old file as it was.
KIVOFFICE_API bool WriteLinesToFile(const QStringList& lines, const QString& file);
// Writes such lines back to the file that the statistics were read from, with a message when that fails.
// Other areas that another window has counted since then stay.
bool writeStatistics(const QuotationStatistics& statistics, const QStringList& lines, const QString& file);
