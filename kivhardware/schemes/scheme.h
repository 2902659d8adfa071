#pragma once

// A layout scheme is a row of eccentrics and dowels that the user has named and keeps for many joints. Its
// increments are fixed, or carry the name of a parameter; those of one name share their value.

#include "kivhardware/export.h"
#include "kivhardware/model/joint_layout.h"

#include <QStringList>

class Archive;

struct KIVHARDWARE_API CHardwarePos {
    static constexpr double kUsualOffset = 7;

    FittingKind kind = FittingKind::Eccentric;
    tagHwLabel label;
    double increment = 32;
    QString parameter; // empty: the increment is fixed
    double offset = kUsualOffset;

    bool operator==(const CHardwarePos&) const = default;
    bool isEccentric() const { return kind == FittingKind::Eccentric; }
    void Serialize(Archive& archive);
};

struct KIVHARDWARE_API CDiposeScheme {
    QString name;
    std::vector<CHardwarePos> positions;

    bool operator==(const CDiposeScheme&) const = default;
    const CHardwarePos* first(FittingKind kind) const; // null when it has none of the kind
    void setLabel(FittingKind kind, const tagHwLabel& label);
    void setOffset(double offset);

    QStringList parameters() const; // in the order in which they first appear
    double value(const QString& parameter) const;
    void setValue(const QString& parameter, double increment);

    double total() const;
    int firstOutside(double length) const; // -1 when all lie within a joint of this length
    JointLayout layout(bool fitted) const; // whether it was fitted to the joint

    void Serialize(Archive& archive);
};

// Gives the last parameter the value with which the last fitting stands as far from the end of the joint as
// the first from its start. False, and nothing changes, when the other increments leave no room for it.
KIVHARDWARE_API bool FitDisposeSchemeToFace(CDiposeScheme& scheme, double length);

// False, and the list as it was, when the file can't be read whole. An empty file holds no scheme.
KIVHARDWARE_API bool ReadDisposeSchemes(const QString& path, std::vector<CDiposeScheme>& schemes);
// What another window has written since the start stays. A failure is reported and leaves the old file.
KIVHARDWARE_API bool WriteDisposeSchemes(const QString& file, std::vector<CDiposeScheme> schemes,
                                         const std::vector<CDiposeScheme>& atStart);
