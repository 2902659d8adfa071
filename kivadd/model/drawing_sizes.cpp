/*
 * Finds the length, width and height of a model in tagged texts, taken from the attributes of a
 * block reference or from the attribute definitions of a drawing file. Both ways feed one
 * collector, whose check at the end decides the result. A reference or file that can't be opened
 * leaves it empty and so ends like a missing tag, in the message and false.
 */
#include "kivadd/model/board/board_api.h"

#include "kivadd/shell/texts.h"
#include "platform/drawing/database.h"
#include "platform/editor/output.h"
#include "platform/editor/paths.h"
#include "platform/plain_number.h"

namespace {

// Takes the three sizes from texts with tags, whatever carries them.
class TaggedSizes {
public:
    // A later text with the same tag replaces the earlier one.
    void take(const QString& tag, const QString& text) {
        for (int i = 0; i < 3; ++i) {
            if (sameText(tag, kTags[i]))
                sizes[i] = leadingNumber(plainNumber(text));
        }
    }

    // Sets the three only when all are there, so after false the caller still has its old values.
    // A size of 0 counts as given.
    bool give(double& length, double& width, double& height) const {
        if (!sizes[0] || !sizes[1] || !sizes[2]) {
            acedAlert("此模型沒有給定<寬/深/高>信息!");
            return false;
        }
        length = *sizes[0];
        width = *sizes[1];
        height = *sizes[2];
        return true;
    }

private:
    static constexpr const char* kTags[] = {"length", "width", "height"};
    std::optional<double> sizes[3];
};

} // namespace

bool kiv_GetDwgDimByAttdef(AcDbObjectId id, double& length, double& width, double& height) {
    TaggedSizes sizes;
    if (const AcDbObjectPointer<AcDbBlockReference> reference(id); reference) {
        for (const AcDbAttribute& attribute : reference->attributes)
            sizes.take(attribute.tag, attribute.textString);
    }
    return sizes.give(length, width, height);
}

bool kiv_GetDwgDimByName(const QString& file, double& length, double& width, double& height) {
    TaggedSizes sizes;
    QString path;
    const auto drawing = acedFindFile(file, path) ? AcDbDatabase::read(path) : nullptr;
    if (drawing) {
        for (AcDbObjectId id : drawing->entities()) {
            if (const AcDbObjectPointer<AcDbAttributeDefinition> definition(id); definition)
                sizes.take(definition->tag, definition->textString);
        }
    }
    return sizes.give(length, width, height);
}
