// That opening a door costs no more in a large drawing than in a small one.
//     bench/doors_bench

#include "bench/closets.h"

namespace {

const QString kHinged = "[138] 門樣式=方板 OK\n", kFramed = "[138] 門樣式=玻璃框架門 OK\n",
              kSliding = "[177] 1001@@5,5 menu:32792\n[402] OK\n[177] OK\n";

// Closets in rows, each with its door. The last door is opened and shut over and over.
double openAmong(int closets, const QString& command, const QString& answers, const QString& howFar) {
    drawClosets(closets);
    const AcDbObjectIdArray boards = AcDbDatabase::working().entities();
    QString script;
    for (auto closet = boards.begin(); closet != boards.end(); closet += 6)
        script += command + '\n' + picks({closet[2], closet[3], closet[0], closet[1]}) + answers;
    // From a file, or the door would pay for dropping the closets' undo steps.
    const QTemporaryDir folder;
    const QString file = folder.filePath("closets.dxf");
    run(script + "SAVEAS\n" + file + "\nNEW\nOPEN\n" + file);
    const QString door = picks({AcDbDatabase::working().lastEntity()});
    const QString openAndShut = "openBd\n" + door + howFar + "\n<esc>\ncloseBd\n" + door + "<esc>\n";
    return costOf([&] { run(openAndShut.repeated(kRepeats)); }, 9);
}

auto manyAgainstFew(const QString& command, const QString& answers, const QString& howFar) {
    return [=] {
        return Costs{openAmong(1000, command, answers, howFar), openAmong(10, command, answers, howFar)};
    };
}

} // namespace

void addTargets() {
    addTarget("openHingedDoor", 2, manyAgainstFew("inlay_door", kHinged, "-90"));
    addTarget("openFrameDoor", 2, manyAgainstFew("inlay_door", kFramed, "-90"));
    addTarget("openSlidingDoor", 2, manyAgainstFew("shift_door", kSliding, "100,0"));
}
