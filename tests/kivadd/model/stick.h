/*
 * Gives tests a part whose geometry, texts, curves and stored list can be set directly through
 * public fields.
 */
#pragma once

#include "kivadd/model/furniture_part.h"
#include "platform/geometry/curves.h"
#include "tests/kivadd/model/model_drawing.h"

// A part of the simplest kind: a stick of a given length.
class Stick : public FurniturePart {
public:
    KIV_CLASS(Stick, FurniturePart)

    void PrepareObject() override {
        if (length > 0)
            entities.push_back(std::make_unique<AcDbLine>(AcGePoint3d{}, AcGePoint3d{length, 0, 0}));
        attributes = labels;
        // Emptied on every build, so that after a rebuild places[i] still belongs to lines[i].
        places.clear();
        for (const Curve& line : lines)
            places.push_back(keep(line));
    }
    ResbufList PrepareXData() const override {
        ResbufList list = FurniturePart::PrepareXData();
        list.emplace_back(XCode::Distance, length);
        // Replaces the application name that the base class put first, so a test can store the
        // list under another one.
        list.front() = resbuf(XCode::Application, application);
        return hasList ? list : ResbufList();
    }

    double length = 100;
    std::vector<tagattdefdata> labels;
    std::vector<Curve> lines;
    std::vector<int> places; // that the lines got
    QString application = "KIV_FURPART";
    bool hasList = true;
};
