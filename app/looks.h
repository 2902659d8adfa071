#pragma once

#include "app/entity_picture.h"

#include <unordered_map>
#include <unordered_set>

class AcDbBlockReference;

// What is seen of an entity: pictures, each at its place. Blocks are taken apart, and what is invisible or on
// a frozen layer is left out. Looks that are equal show the very same pictures at the same places.
struct Look {
    struct Part {
        std::shared_ptr<const Picture> picture;
        AcGeMatrix3d place;
        bool operator==(const Part& other) const;
    };
    std::vector<Part> parts;

    bool operator==(const Look&) const = default;
    void add(const Look& other, const AcGeMatrix3d& place = {});

    // With everything at its place.
    Lines lines() const;
    Surfaces surfaces(bool ofBodies) const;   // those of texts in any case
    std::vector<AcGePoint3d> corners() const; // of the pictures' boxes; none when nothing is seen
    AcDbExtents box() const;
};

// Makes the looks of the working drawing's entities. Painting is what takes time, so a block is painted once,
// in its own coordinates, for all its references wherever they go; and so is each letter of the texts.
class Looks {
public:
    // In the same order; empty for what isn't an entity of model space. Paints on all cores.
    std::vector<Look> of(const AcDbObjectIdArray& ids);
    // Drops the pictures that are out of date. Gives the changed objects and all that show them.
    AcDbObjectIdArray forget(const AcDbObjectIdArray& changed);

private:
    // What the entities of a block take over from the reference that shows it.
    struct Surroundings {
        AcDbObjectId layer; // null: there is no reference
        int colour = 7;
        bool isDashed = false;
        bool isGlass = false;
        int depth = 0;
        auto operator<=>(const Surroundings&) const = default;
    };
    // The look of a block or of an entity of model space, while it is made.
    struct Sketch {
        AcDbObjectId subject;
        Look look;
        std::vector<InkedEntity> plain; // will be one more picture
    };

    void collect(const AcDbEntity& entity, const Surroundings& outside, Sketch& sketch);
    void collectReference(const AcDbBlockReference& reference, const Surroundings& own, Sketch& sketch);
    const Look& ofBlock(AcDbObjectId id, const Surroundings& inside);
    std::shared_ptr<const Picture> ofLetter(char32_t letter, Ink ink);
    Look finish(Sketch sketch);
    std::shared_ptr<const Picture> paintLater(std::vector<InkedEntity> entities);

    std::unordered_map<AcDbObjectId, std::map<Surroundings, Look>> blocks;
    std::map<std::pair<char32_t, Ink>, std::shared_ptr<const Picture>> letters;
    // Whose looks depend on a layer, a style, a block or an entity of a block, also where that hides
    // something.
    std::unordered_map<AcDbObjectId, std::unordered_set<AcDbObjectId>> dependents;

    std::vector<std::pair<std::shared_ptr<Picture>, std::vector<InkedEntity>>> unpainted;
    EntityList pieces; // of dimensions and texts, until they are painted
};
