#include "platform/drawing/entity.h"
#include "tests/support/test_root.h"

class Leaders : public Installed {
protected:
    // Saves the drawing and opens it again; then a letter for each entity, h for a hidden one.
    std::string afterSaving() {
        const QString file = path(QString("saved%1.dxf").arg(++saves));
        run("SAVEAS\n" + file + "\nOPEN\n" + file);
        std::string letters;
        for (const AcDbObjectId id : AcDbDatabase::working().entities())
            letters += AcDbObjectPointer<AcDbEntity>(id)->visibility() == AcDb::kInvisible ? 'h' : '-';
        return letters;
    }
    int saves = 0;
};

TEST_F(Leaders, AnnotationsOfOtherProgramsStayHiddenAndShownThroughSaving) {
    const QByteArray line = "0|LINE|8|0|10|0|20|0|11|5|21|5|";
    const QByteArray custom = "1001|QOR5_CUSTOMLEADER|1070|1|", special = "1001|QOR5_SPECIALLEADER|1070|1|";
    QByteArray file = "0|SECTION|2|ENTITIES|"
                      "0|TEXT|8|0|10|0|20|0|40|5|1|a|"
                      "0|MTEXT|100|AcDbEntity|8|0|100|AcDbMText|10|0|20|0|40|5|1|b|"
                      "0|LEADER|100|AcDbEntity|8|0|100|AcDbLeader|76|2|10|0|20|0|10|5|20|5|"
                      "0|DIMENSION|8|0|10|0|20|0|70|2|15|5|25|5|" // of an angle, in the oldest form
                      + line + custom + line + special + line + custom + special + line + "0|ENDSEC|0|EOF|";
    write("other.dxf", file.replace('|', '\n'));
    run("OPEN\n" + path("other.dxf") + "\nHideLeader\n<esc>\nHideLeader\n$2 $8");
    EXPECT_EQ(afterSaving(), "-h------");
    run("HideLeader\nall");
    EXPECT_EQ(afterSaving(), "hhhhhh--");
    run("ShowLeader\nU");
    EXPECT_EQ(afterSaving(), "hhhhhh--");
    run("ShowLeader");
    EXPECT_EQ(afterSaving(), "--------");
}
