#include "app/letters_display.h"

#include "app/text_shapes.h"
#include "app/view_elements.h"

#include <OpenGl_Context.hxx>

namespace {

class Letters : public OpenGl_Element {
public:
    Letters(std::vector<std::shared_ptr<const Look>> looks, const Paint& paint)
        : looks(std::move(looks)), paint(paint) {
        forEach([this](const Picture& picture, const AcGeMatrix3d& place) {
            box.addPoint(place * picture.box.minPoint);
            box.addPoint(place * picture.box.maxPoint);
            height = std::max(height, kLetterHeight * place.axis(1).length());
        });
    }

    AcDbExtents box;

private:
    template <class Take> void forEach(const Take& take) const {
        for (const std::shared_ptr<const Look>& look : looks) {
            for (const auto& [picture, place] : look->parts) {
                if (picture->isLetter() && picture->surfaces.begin()->first == paint)
                    take(*picture, place);
            }
        }
    }

    void Render(const Handle(OpenGl_Workspace) & workspace) const override {
        constexpr double kReadable = 4; // pixels
        OpenGl_Context* context = workspace->GetGlContext().get();
        if (const bool isReadable = height >= kReadable * pixelSize(*workspace);
            !drawn || isReadable != hasStrokes) {
            Destroy(context, drawn);
            drawn = drawable(isReadable ? strokes() : dashes());
            hasStrokes = isReadable;
        }
        context->SetLineWidth(1); // an aspect of surfaces doesn't
        drawn->Render(workspace);
    }

    void Release(OpenGl_Context* context) override { Destroy(context, drawn); }

    Handle(Graphic3d_ArrayOfPrimitives) strokes() const {
        Surface all;
        forEach([&](const Picture& picture, const AcGeMatrix3d& place) {
            addSurface(all, picture.surfaces.begin()->second, place);
        });
        return trianglesOf(all);
    }

    Handle(Graphic3d_ArrayOfPrimitives) dashes() const {
        std::vector<AcGePoint3d> ends;
        forEach([&](const Picture& picture, const AcGeMatrix3d& place) {
            const AcGePoint3d &low = picture.box.minPoint, &high = picture.box.maxPoint;
            const double middle = (low.y + high.y) / 2;
            ends.insert(ends.end(),
                        {place * AcGePoint3d{low.x, middle}, place * AcGePoint3d{high.x, middle}});
        });
        return segmentsOf(ends);
    }

    const std::vector<std::shared_ptr<const Look>> looks;
    const Paint paint;
    double height = 0; // of the largest letters
    mutable OpenGl_PrimitiveArray* drawn = nullptr;
    mutable bool hasStrokes = false;
};

} // namespace

void drawLetters(Prs3d_Presentation& presentation, const Handle(Graphic3d_Aspects) & aspect,
                 std::vector<std::shared_ptr<const Look>> looks, const Paint& paint) {
    auto letters = new Letters(std::move(looks), paint);
    addElement(presentation, aspect, letters, letters->box);
}
