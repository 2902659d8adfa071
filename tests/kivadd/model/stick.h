#pragma once

#include "kivadd/model/furniture_part.h"
#include "tests/kivadd/model/model_drawing.h"

#include <algorithm>

// A part of the simplest kind: a stick of a given length.
class Stick : public FurniturePart {
public:
    KIV_CLASS(Stick, FurniturePart)

    void PrepareObject() override {
        if (length > 0)
            entities.push_back(std::make_unique<AcDbLine>(AcGePoint3d{}, AcGePoint3d{length, 0, 0}));
        attributes = labels;
        for (auto line = lines.rbegin(); line != lines.rend(); ++line)
            keep(*line, std::ranges::find(picked, *line) != picked.end());
    }
    ResbufList PrepareXData() const override {
        ResbufList list = FurniturePart::PrepareXData();
        list.emplace_back(XCode::Distance, length);
        list.front() = resbuf(XCode::Application, application);
        return hasList ? list : ResbufList();
    }

    double length = 100;
    std::vector<tagattdefdata> labels;
    AcDbObjectIdArray lines, picked;
    QString application = "KIV_FURPART";
    bool hasList = true;
};
