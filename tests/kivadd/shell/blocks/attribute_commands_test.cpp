/*
 * Tests the commands that hide, show, resize, restyle and straighten the attributes of block
 * references. The fixture registers them, then places two references to one block, each with its
 * own NAME attribute. Scripts pick a reference by its number, and the tests read the attribute
 * back from the drawing.
 */
#include "kivadd/shell/blocks/attribute_commands.h"
#include "tests/kivadd/shell/drawing.h"

#include "platform/editor/commands.h"

#include <cmath>

class AttributeCommands : public Drawing {
protected:
    AttributeCommands() {
        addCommand("TEST", "HideAttdef", kiv_HideAttdef);
        addCommand("TEST", "ShowAttdef", kiv_ShowAttdef);
        addCommand("TEST", "UpdateAttDisp", kiv_UpdateAttDisp);
        addCommand("TEST", "ModifyAttTextHeight", kiv_ModifyAttTextHeight);
        addCommand("TEST", "ModifyAttTextStyle", kiv_ModifyAttTextStyle);

        AcDbDatabase& drawing = AcDbDatabase::working();
        const AcDbObjectId block = drawing.addBlock("desk");
        AcDbAttribute name;
        name.tag = "NAME";
        name.textString = "desk";
        name.height = 10;
        for (AcDbObjectId* id : {&first, &second}) {
            auto reference = std::make_unique<AcDbBlockReference>(block);
            reference->attributes = {name};
            *id = drawing.append(std::move(reference));
        }
        // Both references share a group, so a command that followed group selection would change
        // the second one along with the first.
        const AcDbObjectId group = drawing.addGroup({});
        for (AcDbObjectId id : {first, second})
            AcDbObjectPointer<AcDbGroup>(group, AcDb::kForWrite)->append(id);
    }

    static const AcDbAttribute& name(AcDbObjectId reference) {
        return AcDbObjectPointer<AcDbBlockReference>(reference)->attributes[0];
    }

    AcDbObjectId first, second;
};

TEST_F(AttributeCommands, ChangeThePickedReferenceAlthoughItIsInAGroup) {
    run("HideAttdef\n$1\n");
    EXPECT_TRUE(name(first).invisible);
    EXPECT_FALSE(name(second).invisible);
    run("ShowAttdef\n$1\n");
    EXPECT_FALSE(name(first).invisible);
    // The height is the distance between the two points: from 0,0 to 3,4 it is 5.
    run("ModifyAttTextHeight\n$1\n0,0\n3,4\n");
    EXPECT_EQ(name(first).height, 5);
    EXPECT_EQ(name(second).height, 10);
    run("ModifyAttTextHeight\n$1\n<esc>\n");
    EXPECT_EQ(name(first).height, 5);

    AcDbTextStyleTableRecord style;
    style.name = "Wide";
    AcDbDatabase::working().addRecord(std::make_unique<AcDbTextStyleTableRecord>(style));
    run("ModifyAttTextStyle\n$2\n[564] 1054=Wide OK\n");
    EXPECT_EQ(name(second).textStyle, "Wide");
    run("U\n");
    EXPECT_EQ(name(second).textStyle, "Standard");
}

TEST_F(AttributeCommands, MirroredTextsStandUprightAgainInTheirPlace) {
    run("MIRROR\n$1 $2\n200,0\n200,100\n<enter>\n");
    const AcDbObjectId mirrored = AcDbDatabase::working().lastEntity();
    AcDbExtents before, after;
    ASSERT_TRUE(name(mirrored).getGeomExtents(before));
    // A negative cosine means that the text runs from right to left, that is, upside down.
    EXPECT_LT(std::cos(name(mirrored).rotation), 0);
    run("UpdateAttDisp\n$-1\n");
    EXPECT_GT(std::cos(name(mirrored).rotation), 0);
    ASSERT_TRUE(name(mirrored).getGeomExtents(after));
    // The text is turned within its own extents, so the corners of its box must not move.
    EXPECT_NEAR(after.minPoint.x, before.minPoint.x, 1e-9);
    EXPECT_NEAR(after.maxPoint.y, before.maxPoint.y, 1e-9);
    // Turning by 180 degrees gives a negative cosine as well, but without mirroring the command
    // leaves the text alone.
    run("ROTATE\n$1\n0,0\n180\nUpdateAttDisp\n$1\n");
    EXPECT_LT(std::cos(name(first).rotation), 0) << "a desk that was only turned keeps its text as it is";
}
