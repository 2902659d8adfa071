#pragma once

#include "platform/drawing/curve_entities.h"
#include "tests/platform/editor/editor_test.h"

// How a failing test shows a stored list.
inline void PrintTo(const resbuf& item, std::ostream* out) {
    *out << item.code << ' ';
    if (auto* text = std::get_if<QString>(&item.value))
        *out << '"' << text->toStdString() << '"';
    else if (auto* point = std::get_if<AcGePoint3d>(&item.value))
        *out << point->x << ',' << point->y << ',' << point->z;
    else if (auto* real = std::get_if<double>(&item.value))
        *out << *real;
    else
        *out << std::get<int>(item.value);
}

// An empty drawing as the core module prepares it, and parts in it.
struct ModelDrawing : EditorTest {
    ModelDrawing() {
        for (const char* application :
             {"KIV_FURPART", "BOARD_EDGE", "BOARD_MATERIAL", "BOARD_FRAME", "BOARD_CAVE", "BOARD_TMARK",
              "BOARD_MILLCAVE", "ASSEMBLE", "BdsNormalInter"})
            drawing().registerApplication(application);
    }

    static AcDbObjectId addLine(double x = 0) {
        return drawing().append(std::make_unique<AcDbLine>(AcGePoint3d{x, 0, 0}, AcGePoint3d{x, 100, 0}));
    }

    // A reference that carries these lists and shows nothing.
    static AcDbObjectId entityWith(const std::vector<ResbufList>& lists) {
        auto entity = std::make_unique<AcDbBlockReference>(drawing().addBlock("*U"));
        for (const ResbufList& list : lists) {
            if (!list.empty())
                entity->setXData(list);
        }
        return drawing().append(std::move(entity));
    }

    static const ResbufList& listOf(AcDbObjectId entity, const char* application) {
        return AcDbObjectPointer<AcDbEntity>(entity)->xData(application);
    }

    static void transform(AcDbObjectId entity, const AcGeMatrix3d& matrix) {
        AcDbObjectPointer<AcDbEntity>(entity, AcDb::kForWrite)->transformBy(matrix);
    }
};

// Damages of a list that a reader must notice: it ends early, or an item is of another kind. The name of the
// application is left alone.
inline std::vector<ResbufList> damagedCopies(const ResbufList& list) {
    std::vector<ResbufList> copies;
    for (size_t i = 1; i < list.size(); ++i) {
        copies.emplace_back(list.begin(), list.begin() + i);
        copies.push_back(list);
        copies.back()[i] = list[i].code == 1071 ? resbuf(1000, "x") : resbuf(1071, 123456789);
    }
    return copies;
}
