#include "kivadd/shell/blocks/block_entities.h"
#include "kivadd/shell/drawing/entity_helpers.h"
#include "kivoffice/screens/model/stored_layers.h"
#include "kivoffice/screens/runs/fold_screen.h"
#include "kivoffice/screens/styles/screen_styles.h"

// What a run keeps in its extended data. Lengths scale with the entity.

static constexpr int kFrameRunVersion = 2;

bool FoldScreen::FromObjectId(AcDbObjectId entity) {
    XDataReader list;
    if (!FurniturePart::FromObjectId(entity, list))
        return false;
    readItems(list);
    if (!list.ok())
        return false;
    centreCurve = lineAsDrawn(entity, 1);
    if (centreCurve && !centreCurve->transformBy(kiv_GetBlockTransformMatrix(entity)))
        centreCurve.reset();
    finishReading();
    return true;
}

ResbufList FoldScreen::PrepareXData() const {
    using namespace XCode;
    ResbufList list = FoldScreenBase::PrepareXData();
    list.insert(list.end(), {{Text, "FoldScreen"},
                             {Distance, H},
                             {Short, outCoverType},
                             {Distance, outCoverThick},
                             {Short, is3d},
                             {Short, noConnector},
                             {Distance, innerCoverThick},
                             {Short, m_stripFlag},
                             {Short, noGlassFrame},
                             {Distance, glassFrameThick},
                             {Distance, bottomCoverH},
                             {Short, arcNum},
                             {Short, curveDivisions},
                             {Short, int(segNumPerDir.size())}});
    for (const int count : segNumPerDir)
        list.emplace_back(Short, count);
    list.emplace_back(Short, int(segments.size()));
    for (const ScrSegment& segment : segments) {
        list.emplace_back(Distance, segment.width);
        writeLayers(list, segment.side1, LayerTexts::Without);
        list.emplace_back(Text, "");
    }
    return list;
}

void FoldScreen::readItems(XDataReader& list) {
    using XCode::Distance;
    list.skip(); // the class
    H = list.real(Distance);
    outCoverType = list.integer();
    outCoverThick = list.real(Distance);
    is3d = list.flag();
    noConnector = list.flag();
    innerCoverThick = list.real(Distance);
    m_stripFlag = list.integer();
    noGlassFrame = list.flag();
    glassFrameThick = list.real(Distance);
    bottomCoverH = list.real(Distance);
    arcNum = list.integer();
    curveDivisions = list.integer();
    segNumPerDir.resize(list.count());
    for (int& count : segNumPerDir)
        count = list.integer();
    segments.assign(list.count(), {});
    for (ScrSegment& segment : segments) {
        segment.width = list.real(Distance);
        segment.side2 = segment.side1 = readLayers(list, LayerTexts::Without);
        list.skip();
    }
}

ResbufList FoldScreen1::PrepareXData() const {
    using namespace XCode;
    ResbufList list = FoldScreen::PrepareXData();
    list.insert(list.end(), {{Text, "FoldScreen1"},
                             {Short, kFrameRunVersion},
                             {Text, styleName},
                             {Distance, bdDist},
                             {Distance, glassGroove},
                             {Distance, elevation},
                             {Short, glassPerLevel},
                             {Short, doubleSided},
                             {Short, keptInt2},
                             {Short, keptInt3}});
    for (const ScrSegment& segment : segments) {
        for (const ScrLay& layer : segment.side1)
            writeLayerTexts(list, layer);
    }
    for (const ScrSegment& segment : segments)
        writeLayers(list, segment.side2, LayerTexts::With);
    return list;
}

void FoldScreen1::readItems(XDataReader& list) {
    using XCode::Distance;
    FoldScreen::readItems(list);
    list.skip(); // the class
    const bool firstVersion = list.integer() == 1;
    styleName = list.text().left(kStyleNameWidth);
    bdDist = list.real(Distance);
    glassGroove = list.real(Distance);
    elevation = list.real(Distance);
    glassPerLevel = list.integer();
    doubleSided = list.integer();
    keptInt2 = list.integer();
    keptInt3 = list.integer();
    for (ScrSegment& segment : segments) {
        for (ScrLay& layer : segment.side1)
            readLayerTexts(list, layer);
        if (firstVersion && !segment.isColumn())
            skipOldFaceItems(list);
    }
    for (ScrSegment& segment : segments) {
        segment.side2 = readLayers(list, LayerTexts::With);
        if (firstVersion)
            skipOldFaceItems(list);
    }
    // Face 1 is to the right of the line, and a mirror has put it to the left.
    if (IsMirrored())
        Exchange2FacesData();
}
