#include "kivadd/model/board/materials/frame_boards.h"

#include "kivadd/material/material_library.h"
#include "kivadd/model/board/furniture_board.h"
#include "kivadd/shell/item_exchange.h"
#include "kivadd/shell/texts.h"
#include "platform/drawing/object.h"

#include <algorithm>

namespace {

const QString kApplication = "BOARD_FRAME";

// The stored list has grown over the releases. Up to 1 all layers shared one layout.
enum Version { WithLastSettings = 1, OneLayoutPerLayer = 2, WithPoints = 3, WithPointValues = 6, Latest = 6 };

constexpr int kLabelWidth = 59;

// Readers take a length or a plain number for it.
void exchangeSize(ItemExchange& items, double& value, short code = XCode::Distance) {
    items.as(items.reader ? items.reader->peek() : code, value);
}

void exchange(ItemExchange& items, tagFrameLayerParam& p, int version) {
    const auto lengths = [&](auto& values) {
        for (double& value : values)
            exchangeSize(items, value);
    };
    items(p.m1);
    lengths(p.m31to34);
    lengths(p.m5to13);
    lengths(p.m21to23);
    lengths(p.m14to18);
    for (int& value : p.m24to26)
        items(value);
    if (version < WithLastSettings)
        return;
    for (double& value : p.m27to28)
        exchangeSize(items, value, XCode::Real);
    items(p.m29);
}

void exchange(ItemExchange& items, tagFrameBoardTemp& strip, int version) {
    for (double* size :
         {&strip.length, &strip.width, &strip.thickness, &strip.spare, &strip.place.x, &strip.place.y})
        exchangeSize(items, *size);
    items(strip.kind);
    items.text(strip.label, kLabelWidth);
    if (version >= WithPointValues)
        items(strip.valueC, strip.valueD);
    if (version < WithPoints)
        return;
    items.resize(strip.points);
    strip.pointValues.resize(strip.points.size());
    for (size_t i = 0; i < strip.points.size(); i++) {
        items(strip.points[i]);
        if (version >= WithPointValues)
            exchangeSize(items, strip.pointValues[i], XCode::Real);
    }
}

void exchange(ItemExchange& items, std::vector<tagFrameBoardTemp>& strips, int version) {
    items.resize(strips);
    for (tagFrameBoardTemp& strip : strips)
        exchange(items, strip, version);
}

void exchange(ItemExchange& items, std::vector<tagOneLayerFrameData>& layers, int version) {
    items.resize(layers);
    for (tagOneLayerFrameData& layer : layers) {
        exchange(items, layer.parameters, version);
        exchangeSize(items, layer.thickness);
        if (version >= WithPoints)
            items(layer.valueA, layer.valueB);
        exchange(items, layer.strips, version);
    }
}

std::vector<tagOneLayerFrameData> readSharedLayout(ItemExchange& items, int version) {
    tagOneLayerFrameData shared;
    exchange(items, shared.parameters, version);
    std::vector<double> thicknesses;
    items.resize(thicknesses);
    for (double& thickness : thicknesses)
        exchangeSize(items, thickness);
    exchange(items, shared.strips, version);

    std::vector<tagOneLayerFrameData> layers(thicknesses.size(), shared);
    for (size_t i = 0; i < layers.size(); i++)
        layers[i].thickness = thicknesses[i];
    return layers;
}

bool same(double a, double b) {
    constexpr double kSame = 1e-10;
    return std::abs(a - b) < kSame;
}

// The sizes in the order in which lists show them.
tagFrameBoardTemp sorted(tagFrameBoardTemp strip) {
    const auto [smaller, larger] = std::minmax({strip.length, strip.width});
    strip.length = larger;
    strip.width = strip.kind == tagFrameBoardTemp::OwnThickness ? strip.thickness : smaller;
    strip.thickness = strip.kind == tagFrameBoardTemp::OwnThickness ? smaller : strip.thickness;
    return strip;
}

std::vector<tagBdMaterial> libraryMaterials(const QString& label) {
    const MaterialFiles files;
    std::vector<tagBdMaterial> materials;
    std::ranges::copy_if(files.library(), std::back_inserter(materials),
                         [&](const tagBdMaterial& m) { return sameText(kiv_BdMat_Label(m, false), label); });
    return materials;
}

bool isTimberType(const tagBdMaterial& material) { return sameText(material.m_type, "木方"); }

CreateFrameDefaultHook createFrameDefault = nullptr;
ModifyFrameLayOutHook modifyFrameLayOut = nullptr;
MakeFramePlaneDrawingHook makeFramePlaneDrawing = nullptr;

} // namespace

ResbufList FurnitureBoard::FramePrepareXData() const {
    ResbufList list{{XCode::Application, kApplication}};
    if (!IsFrameBoard())
        return list;
    std::vector<tagOneLayerFrameData> layers = frameLayers;
    for (tagOneLayerFrameData& layer : layers) {
        for (tagFrameBoardTemp& strip : layer.strips)
            strip.spare = 0;
    }
    ItemExchange items(list);
    ::exchange(items, layers, items.passing(int(Latest)));
    return list;
}

bool FurnitureBoard::FrameReadXData(const AcDbObject& entity) {
    if (!entity.hasXData(kApplication))
        return true;
    XDataReader list(entity.xData(kApplication));
    list.skip();
    const int version = list.integer();
    ItemExchange items(list);
    frameLayers.clear();
    if (version >= OneLayoutPerLayer)
        ::exchange(items, frameLayers, version);
    else
        frameLayers = readSharedLayout(items, version);
    for (tagOneLayerFrameData& layer : frameLayers) {
        if (!layer.strips.empty())
            layer.parameters.m30 = layer.strips.front().label;
    }
    return list.ok();
}

bool kiv_IsFrameBoard(const FurnitureBoard& board) { return board.IsFrameBoard(); }

void kiv_GetFrameData1(const FurnitureBoard& board, std::vector<tagOneLayerFrameData>& layers) {
    layers = board.frameLayers;
}

void kiv_SetFrameData(FurnitureBoard& board, const std::vector<tagOneLayerFrameData>& layers) {
    board.frameLayers = layers;
    board.Rebuild();
}

void kiv_SetFrameBoardHeight(const std::vector<tagOneLayerFrameData>& layers,
                             std::vector<tagFrameBoardTemp>& strips) {
    strips.clear();
    for (const tagOneLayerFrameData& layer : layers) {
        for (const tagFrameBoardTemp& strip : layer.strips) {
            strips.push_back(strip);
            if (strip.kind != tagFrameBoardTemp::OwnThickness)
                strips.back().thickness = layer.thickness;
        }
    }
}

void kiv_FrameBoardGather(const std::vector<tagFrameBoardTemp>& strips,
                          std::vector<tagFrameBoardTemp>& gathered, std::vector<int>& counts) {
    const size_t first = gathered.size();
    counts.resize(first);
    for (const tagFrameBoardTemp& strip : strips) {
        const tagFrameBoardTemp key = sorted(strip);
        const auto found = std::find_if(gathered.begin() + first, gathered.end(), [&](const auto& entry) {
            return same(entry.length, key.length) && same(entry.width, key.width) &&
                   same(entry.thickness, key.thickness);
        });
        if (found != gathered.end()) {
            counts[found - gathered.begin()]++;
        } else {
            gathered.push_back(key);
            counts.push_back(1);
        }
    }
}

void kiv_UnionFrameBoardByThick(const std::vector<tagOneLayerFrameData>& layers,
                                std::vector<tagOneLayerFrameData>& merged) {
    for (const tagOneLayerFrameData& layer : layers) {
        const auto found =
            std::ranges::find_if(merged, [&](const auto& m) { return same(m.thickness, layer.thickness); });
        if (found == merged.end())
            merged.push_back(layer);
        else
            found->strips.insert(found->strips.end(), layer.strips.begin(), layer.strips.end());
    }
}

bool kiv_GetFrameMatInfo(const QString& label, double thickness, bool& isTimber, tagBdMaterial& material) {
    isTimber = false;
    for (const tagBdMaterial& m : libraryMaterials(label)) {
        isTimber = isTimberType(m);
        if (isTimber || same(m.thicknessValue(), thickness)) {
            material = m;
            return true;
        }
    }
    return false;
}

void kiv_FrameIsCube(const QString& label, bool& isTimber) {
    const std::vector<tagBdMaterial> materials = libraryMaterials(label);
    isTimber = !materials.empty() && isTimberType(materials.front());
}

void kiv_GetFrameMat1(QStringList& labels) {
    std::vector<tagBdMaterial> materials;
    kiv_ReadCurrentMatData(materials);
    labels.clear();
    for (const tagBdMaterial& material : materials) {
        if (material.IsFrameMat())
            labels << kiv_BdMat_Label(material, false);
    }
    labels.removeDuplicates();
}

void kiv_GetFaceABHolesPos(FurnitureBoard& board, std::vector<AcGePoint2d>& centres,
                           std::vector<double>& radii) {
    board.GetFaceABHolesPos(centres, radii);
}

void kiv_Reg_CALLBACK_CreateFrameDefault(CreateFrameDefaultHook hook) { createFrameDefault = hook; }

void kiv_Reg_CALLBACK_ModifyFrameLayOut(ModifyFrameLayOutHook hook) { modifyFrameLayOut = hook; }

void kiv_Reg_CALLBACK_MakeFramePlaneDrawing(MakeFramePlaneDrawingHook hook) { makeFramePlaneDrawing = hook; }

void CreateFrameDefault(FurnitureBoard& board) {
    if (createFrameDefault)
        createFrameDefault(board);
}

void ModifyFrameLayOut(FurnitureBoard& board) {
    if (modifyFrameLayOut)
        modifyFrameLayOut(board);
}

void kiv_MakeFramePlaneDrawing(FurnitureBoard& board, int mode, const AcGePoint3d& place, double& length,
                               double& width) {
    if (makeFramePlaneDrawing)
        makeFramePlaneDrawing(board, mode, place, length, width);
}
