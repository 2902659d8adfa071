#include "tests/support/test_root.h"

#include <QRegularExpression>

struct DamagedShapes : Installed {
    // What LIST says of the entity that was made first, but for the names of its blocks.
    static QString listed() { return run("LIST\n$1").remove(QRegularExpression("\\*U\\d+")); }
};

TEST_F(DamagedShapes, BoardsAreBuiltAnewForGood) {
    const QString file = path("board.dxf");
    run("GeneralBd\n[162] 1054=方形四角倒圓 OK\n0,0\nSAVEAS\n" + file);
    const QString sound = listed();
    QByteArray bytes = read("board.dxf");
    char& digit = bytes[bytes.indexOf("\n310\n") + 100];
    digit = digit == '0' ? '1' : '0';
    write("board.dxf", bytes);
    EXPECT_TRUE(run("OPEN\n" + file).contains("精確外形已損壞"));
    EXPECT_EQ(listed(), sound);
    EXPECT_TRUE(AcDbDatabase::working().isModified());
    run("U"); // nothing was done yet
    EXPECT_EQ(listed(), sound);
}
