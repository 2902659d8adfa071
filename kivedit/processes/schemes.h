#pragma once

#include "kivedit/export.h"

#include <QStringList>

#include <vector>

// A scheme is a named list of the steps that a board goes through in the workshop. The user's own are kept in
// "ProcMode.Dat"; the standard one is built in.
inline constexpr const char* kStandardScheme = "標准方案";
inline constexpr int kLongestSchemeName = 29;

// A standard step has its lines worked out from the board's layers. Cutting is the only one.
inline constexpr const char* kStandardStep = "標准";
inline constexpr const char* kCustomStep = "自定義";
inline constexpr const char* kCutting = "開料";

// Both are stored as texts, which the lists give in this order.
enum class SizeForm { Unknown = -1, Net, Rough, BandedRough, Overall, Formula, Given };
enum class StepCondition {
    Unknown = -1,
    Always,
    Frame,
    Banded,
    WoodBanded,
    StripBanded,
    Faced,
    Layered,
    Caves,
    MillCaves
};
const QStringList& sizeFormNames();
const QStringList& stepConditionNames();

struct tagOneProcData {
    QString name;
    QString type;
    QString standardName;
    QString sizeForm;
    QString size; // the three allowances of a formula, "20*10*0", or a size that is given
    QString material;
    QString requirement;
    QString condition;

    bool operator==(const tagOneProcData&) const = default;
    bool isStandard() const;
    SizeForm form() const;
    StepCondition needs() const;
    std::vector<double> allowances() const; // of length, width and thickness; none unless there are three

    void fitToFile(); // trims the texts and cuts them to their widths
};

struct tagProcData {
    QString name;
    std::vector<tagOneProcData> steps;
    bool operator==(const tagProcData&) const = default;
};

// Lines that aren't steps are passed over, and a scheme without steps isn't kept.
KIVEDIT_API void ReadProcModes(std::vector<tagProcData>& schemes);
bool WriteProcModes(const std::vector<tagProcData>& schemes, const std::vector<tagProcData>& atStart);

// A file may hold several schemes of one name. They count as one.
std::vector<tagOneProcData> stepsOfScheme(const std::vector<tagProcData>& schemes, const QString& name);
