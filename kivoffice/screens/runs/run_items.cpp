/*
 * Reads and writes the stored items of a run. The same exchange serves both directions, so the
 * order of its calls is the format of the data, and items.reader is set only while reading.
 * FoldScreen1 puts its own items after those of FoldScreen. The centre line isn't among the items
 * but comes from the block.
 */
#include "kivadd/shell/blocks/block_entities.h"
#include "kivadd/shell/drawing/entity_helpers.h"
#include "kivoffice/screens/model/stored_layers.h"
#include "kivoffice/screens/runs/fold_screen.h"
#include "kivoffice/screens/styles/screen_styles.h"

// What a run keeps in its extended data. Lengths scale with the entity.

bool FoldScreen::FromObjectId(AcDbObjectId entity) {
    XDataReader list;
    if (!FurniturePart::FromObjectId(entity, list) || !takeItems(list, *this))
        return false;
    centreCurve = lineAsDrawn(entity, 1);
    // A line that can't be brought into the world is dropped, yet the part counts as read.
    // placeSegments then finds no places, and PrepareObject builds nothing.
    if (centreCurve && !centreCurve->transformBy(kiv_GetBlockTransformMatrix(entity)))
        centreCurve.reset();
    finishReading();
    return true;
}

ResbufList FoldScreen::PrepareXData() const {
    ResbufList list = FoldScreenBase::PrepareXData();
    storeItems(list, *this);
    return list;
}

void FoldScreen::exchange(ItemExchange& items) {
    items.passing(QString("FoldScreen"));
    items(H, outCoverType, outCoverThick, is3d, noConnector, innerCoverThick, m_stripFlag, noGlassFrame,
          glassFrameThick, bottomCoverH, arcNum, curveDivisions);
    // Sized before the loop, so that on reading there is an entry for each stored count.
    items.resize(segNumPerDir);
    for (int& count : segNumPerDir)
        items(count);
    items.resize(segments);
    for (ScrSegment& segment : segments) {
        items(segment.width);
        exchangeLayers(items, segment.side1, LayerTexts::Without);
        // Only face 1 is stored here. FoldScreen1 overwrites this copy later with its own face 2.
        if (items.reader)
            segment.side2 = segment.side1;
        items.passing(QString());
    }
}

void FoldScreen1::exchange(ItemExchange& items) {
    constexpr int kVersion = 2;
    FoldScreen::exchange(items);
    items.passing(QString("FoldScreen1"));
    // On reading this is the stored version, on writing the current one, so the skips below run
    // only when there is a reader.
    const bool firstVersion = items.passing(kVersion) == 1;
    items.text(styleName, kStyleNameWidth);
    items(bdDist, glassGroove, elevation, glassPerLevel, doubleSided, keptInt2, keptInt3);
    for (ScrSegment& segment : segments) {
        // FoldScreen::exchange has passed these layers without their texts, so the texts follow in
        // a second round.
        for (ScrLay& layer : segment.side1)
            exchangeLayerTexts(items, layer);
        if (firstVersion && !segment.isColumn())
            skipOldFaceItems(*items.reader);
    }
    for (ScrSegment& segment : segments) {
        exchangeLayers(items, segment.side2, LayerTexts::With);
        if (firstVersion)
            skipOldFaceItems(*items.reader);
    }
    // Face 1 is to the right of the line, and a mirror has put it to the left.
    if (items.reader && IsMirrored())
        Exchange2FacesData();
}
