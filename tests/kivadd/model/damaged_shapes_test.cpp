// What opening and inserting a drawing make of the exact shapes in it.

#include "tests/support/entity_sizes.h"
#include "tests/support/test_root.h"

#include <QRegularExpression>

struct SavedShapes : Installed {
    const QString file = path("board.dxf");

    static QString roundTop(const QString& style, const QString& band) {
        return "GeneralBd\n[通用板] 樣式=" + style + " 長=800 厚=25 平放 旋轉角=0\n" +
               "[通用板] 封邊樣式\n[1589] 1003\n[1590] 1012=1 1013=1 封邊樣式=" + band +
               " OK\n[封邊分段設計] OK\n[通用板] OK\n0,0,0\n";
    }
    static QString cut(const QString& outline) { return outline + "MakeCave\n$1\n$-1\n[379] 1065=on OK\n"; }

    static std::vector<double> volumes() {
        std::vector<double> all;
        for (AcDbObjectId id : AcDbDatabase::working().entities())
            all.push_back(volumeOf(id));
        return all;
    }
    // What LIST says of the entity that was made first, but for the names of its blocks.
    static QString listed() { return run("LIST\n$1").remove(QRegularExpression("\\*U\\d+")); }
};

TEST_F(SavedShapes, CutBandsOfRoundTopsComeBack) {
    for (const char* style : {"圓形", "橢圓形"}) {
        for (const char* band : {"雙邊倒圓", "鴨嘴形", "三角形"}) {
            SCOPED_TRACE(QString("%1 %2").arg(style, band).toStdString());
            run("NEW\n" + roundTop(style, band) + cut("RECTANG\n-100,-100,25\n120,300,25\n") +
                cut("CIRCLE\n400,0,25\n30\n") +
                "COPY\n$1\n0,0\n2000,0\nEXPLODE\n$-1\nMIRROR\n$1\n0,-100\n100,-110\nN\nSAVEAS\n" + file);
            const std::vector<double> saved = volumes();
            ASSERT_GE(saved.size(), 4u);
            EXPECT_FALSE(run("OPEN\n" + file).contains("精確外形"));
            EXPECT_FALSE(AcDbDatabase::working().isModified());
            const std::vector<double> read = volumes();
            ASSERT_EQ(read.size(), saved.size());
            for (size_t i = 0; i < saved.size(); ++i)
                EXPECT_NEAR(read[i], saved[i], 1e-6 * saved[i]) << i;
        }
    }
}

// Its edges end on the axes of the outline, where the round surfaces of the band begin.
TEST_F(SavedShapes, ANotchTakesAsMuchFromEachQuarterOfABand) {
    std::vector<double> left;
    for (const char* notch : {"400,-150,25\n700,150", "100,-150,25\n400,150", "400,650,25\n700,950"}) {
        run("NEW\n" + roundTop("橢圓形 寬=800", "雙邊倒圓") + cut("RECTANG\n" + QString(notch) + '\n'));
        left.push_back(volumes().front());
    }
    EXPECT_NEAR(left[0], left[2], 1);
    EXPECT_NEAR(left[1], left[2], 1);
}

// The modeller gives the rim of the ball in the round front a tolerance of 0.2.
TEST_F(SavedShapes, ADishInARoundFrontComesBack) {
    run("GeneralBd\n[通用板] 樣式=方形 長=1386 寬=512 厚=36 平放 旋轉角=0 封邊樣式\n[封邊分段設計] 增加\n"
        "[1590] 1012=1 1013=2 封邊樣式=鴨嘴形 屬性...\n[鴨嘴形封邊] 1033=60 1032=5 1035=20 OK\n[1590] OK\n"
        "[封邊分段設計] OK\n[通用板] OK\n0,0,0\nUCS\n3\n693,-50,0\n793,-50,20\n693,100,0\n"
        "Primitive_Sphere\n60,60,0\n60\nUCS\nW\nBoardBoolSubtract\n$1\n$-1");
    const double volume = volumes().front();
    EXPECT_FALSE(run("SAVEAS\n" + file + "\nOPEN\n" + file).contains("精確外形"));
    EXPECT_NEAR(volumes().front(), volume, 1);
}

struct DamagedShapes : SavedShapes {
    QString sound;
    double whole = 0;

    // Boards as another program may leave them: a digit is wrong, or all exact shapes are missing.
    void damage(bool isMissing) {
        run("NEW\nGeneralBd\n[162] 1054=方形四角倒圓 OK\n0,0\nSAVEAS\n" + file);
        sound = listed();
        whole = volumes().front();
        QByteArray bytes = read("board.dxf");
        if (isMissing) {
            bytes = bytes.left(bytes.indexOf("0\nSECTION\n2\nOBJECTS\n")) + "0\nEOF\n";
        } else {
            char& digit = bytes[bytes.indexOf("\n310\n") + 100];
            digit = digit == '0' ? '1' : '0';
        }
        write("board.dxf", bytes);
    }
};

TEST_F(DamagedShapes, BoardsAreBuiltAnewForGood) {
    for (bool isMissing : {false, true}) {
        damage(isMissing);
        EXPECT_TRUE(run("OPEN\n" + file).contains("精確外形已損壞"));
        const auto withoutGroup = [](QString text) { return text.remove(QRegularExpression("\\*A\\d+")); };
        EXPECT_EQ(withoutGroup(listed()), withoutGroup(sound));
        EXPECT_TRUE(AcDbDatabase::working().isModified());
        run("U"); // nothing was done yet
        EXPECT_EQ(withoutGroup(listed()), withoutGroup(sound));
    }
}

TEST_F(DamagedShapes, InsertedBoardsAreBuiltAnewToo) {
    damage(false);
    run("NEW\nINSERT\n" + file + "\n0,0\n1\n1\n0\nINSERT\n*" + file + "\n5000,0\n1\n0");
    for (double volume : volumes())
        EXPECT_NEAR(volume, whole, 1);
    run("U\nU");
    EXPECT_TRUE(AcDbDatabase::working().entities().empty());
}
