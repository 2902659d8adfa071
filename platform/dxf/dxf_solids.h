#pragma once

// How solids and regions stand in drawing files. Other programs see a mesh. Extended data on it name the
// record with the exact shape, and hold four world points, the shape's origin and the ends of its axes: they
// stay with the mesh when another program moves it, so that the exact shape is found there again.

#include "platform/drawing/xdata.h"
#include "platform/geometry/matrix.h"

#include <QByteArray>
#include <string>
#include <unordered_map>

class AcDbEntity;

constexpr const char* kSolidApplication = "KIV_SOLID";
// The dictionary of the exact shapes. Its extended data hold the next free handle of the drawing.
constexpr const char* kShapeDictionary = "KIV_SHAPES";

struct SolidMark {
    QString className;
    quint64 shape = 0; // the record's handle; 0: nothing is left of the solid
    AcGeMatrix3d place;

    ResbufList toXData() const;
    bool fromXData(const ResbufList& list); // false when it makes no sense
};

// The texts of all solids of a drawing, worked out side by side unless this thread is the only one.
class SolidTexts {
public:
    SolidTexts(const std::vector<const AcDbEntity*>& solids, quint64& nextHandle, bool isAlone);

    // How many have a shape that couldn't be read again, and so become their meshes.
    int savedAsMeshes() const { return meshesOnly; }

    struct Text {
        const char* type; // as the file calls the entity
        std::string fields;
    };
    const Text& of(const AcDbEntity& solid) const { return texts.at(&solid); }

    // Copies of a solid have one in common.
    struct ExactShape {
        quint64 handle;
        QByteArray digits;
    };
    const std::vector<ExactShape>& exactShapes() const { return shapes; }

private:
    std::unordered_map<const AcDbEntity*, Text> texts;
    std::vector<ExactShape> shapes;
    int meshesOnly = 0;
};
