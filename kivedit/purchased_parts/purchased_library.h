#pragma once

// The library "ToBuyPrt.lib" of what is bought in and stands in no catalogue of fittings: glass, lamps,
// packing.

#include <QString>

#include <vector>

struct tagToBuyData {
    static constexpr int kTextWidth = 99, kMakerWidth = 201;

    QString type; // any text, by which the library is grouped
    QString name;
    QString code;
    QString specification;
    double price = 0;
    int source = 0; // 0 domestic, else imported
    QString maker;

    bool operator==(const tagToBuyData&) const = default;
    tagToBuyData cut() const; // to the widths of the texts
    // By code and specification. A type holds no part twice.
    bool isSamePart(const tagToBuyData& other) const;
};

// Nothing when the file is missing, which is said, or is no such library.
std::vector<tagToBuyData> readPurchasedParts();
// A file that is no such library stays as a spare copy.
bool writePurchasedParts(const std::vector<tagToBuyData>& parts, const std::vector<tagToBuyData>& atStart);
