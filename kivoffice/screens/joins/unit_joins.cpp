/*
 * Joins two to four single-unit screens, directly or around a column. A UnitJoin asks for the base
 * and the other screens, checks that they fit together, stands a column at the base's end and
 * moves each other screen to its socket; the base itself stays. Their places in `screens` are the
 * socket order, so the order of picking decides where each one goes. The commands and the
 * functions for other programs share this path, but differ in how the column's type and height are
 * settled and in what is handed back.
 */
#include "kivoffice/screens/joins/unit_joins.h"

#include "kivadd/shell/drawing/command_bracket.h"
#include "kivadd/shell/drawing/coordinate_systems.h"
#include "kivoffice/screens/columns/assembly.h"
#include "kivoffice/screens/joins/unit_ends.h"
#include "platform/editor/output.h"
#include "platform/editor/selection.h"

#include <set>
#include <span>

namespace {

// What a kind of join asks.
struct JoinQuestions {
    struct Screen {
        QString end, followers;
    };

    JoinKind kind;
    std::vector<Screen> placed; // in the order of the column's sockets
    QString direction;          // for columns that are drawn turning right, and mirrored to turn left
    QString hint;

    // `placed` leaves out the base, so one entry means two screens.
    bool joinsTwo() const { return placed.size() == 1; }
    QString base() const {
        return joinsTwo() ? "\n請點取基准屏風的裝配一端:" : "\n請點取(基准)屏風1裝配的一端:";
    }
};

// None for a column that joins nothing. run() reads the questions without a check, so
// joinForProgram() first tests them through isOfTwo() or isOfMore().
std::optional<JoinQuestions> questionsFor(FsClmType type) {
    const JoinQuestions::Screen only{"\n請點取要裝配定位屏風的裝配一端:",
                                     "\n選擇要跟隨裝配定位屏風移動的物體,不選擇請回車:"};
    const auto named = [](const QString& name) {
        return JoinQuestions::Screen{QString("\n請點取%1裝配的一端:").arg(name),
                                     QString("\n選擇跟隨%1的物體,不選擇請回車:").arg(name)};
    };
    const QString inOrder = "\n請按逆時針方向選取屏風!";
    switch (familyOf(type)) {
    case ColumnFamily::Straight:
        return {{JoinKind::Straight, {only}}};
    case ColumnFamily::L:
    case ColumnFamily::AngledL:
        return {{JoinKind::L, {only}, "\n屏風的方向:"}};
    case ColumnFamily::T:
        return {{JoinKind::T, {named("中間屏風"), named("對面屏風")}, "\n中間屏風的方向:"}};
    // Star and cross ask for no direction, because picking the screens in turn already tells which
    // socket each one gets.
    case ColumnFamily::Star:
        return {{JoinKind::Star, {named("屏風2"), named("屏風3")}, {}, inOrder}};
    case ColumnFamily::Cross:
        return {{JoinKind::Cross, {named("屏風2"), named("屏風3"), named("屏風4")}, {}, inOrder}};
    default:
        return {};
    }
}

ColumnTypeChooser columnTypeChooser = nullptr;

// One join, from its questions to its moves.
class UnitJoin {
public:
    // For a command the column is fitted to the heights of the screens. For another program it
    // stays as drawn, and the registered chooser may replace its type.
    enum Caller { Command, OtherProgram };

    struct Screen : PickedScreen, UnitEnd {
        AcDbObjectIdArray moved; // itself and its followers
    };

    // Without a type the screens meet directly, in a straight line.
    UnitJoin(std::optional<FsClmType> type, Caller caller)
        : type(type), questions(questionsFor(type.value_or(FsClmType::Straight))), caller(caller) {}

    bool isOfTwo() const { return questions && questions->joinsTwo(); }
    bool isOfMore() const { return questions && !questions->joinsTwo(); }

    // The base is asked for when it isn't given.
    bool run(std::optional<PickedScreen> base = {}) { return ask(base) && screensFit() && assemble(); }

    // A null id for a place that wasn't filled, so the chooser can be given four screens even when
    // only two are joined.
    AcDbObjectId screenAt(size_t place) const {
        return place < screens.size() ? screens[place].screen : AcDbObjectId();
    }

    std::vector<Screen> screens; // the base first
    AcDbObjectId column;
    bool mirrored = false;

private:
    // The base must be taken first: the other screens are checked against it, and the direction is
    // measured from it. Followers are asked for right after their screen, as they are stored with
    // the last one taken.
    bool ask(std::optional<PickedScreen> base) {
        if (!questions->hint.isEmpty())
            acutPrintf(questions->hint);
        if (base ? !take(*base) : !pick(questions->base()))
            return false;
        for (const JoinQuestions::Screen& prompts : questions->placed) {
            if (!pick(prompts.end) || !askFollowers(prompts.followers))
                return false;
        }
        return questions->direction.isEmpty() || askDirection();
    }

    bool take(const PickedScreen& picked) {
        const auto end = GetNearestFs2End(picked);
        if (end)
            screens.push_back({picked, *end});
        return end.has_value();
    }

    // A person hears at once of a screen that can't be joined, and picks another.
    bool pick(const QString& prompt) {
        const auto picked = pickScreenEnd(prompt, [&](const PickedScreen& picked) -> QString {
            const auto end = GetNearestFs2End(picked);
            return end ? faultOf({picked, *end}, screens) : kNoScreen;
        });
        return picked && take(*picked);
    }

    bool askFollowers(const QString& prompt) {
        // Only a cancel stops the join. Pressing Enter without a choice just means that nothing
        // follows.
        return acedSSGet(prompt, "不要選擇的物體:", {}, screens.back().moved) != RTCAN;
    }

    bool askDirection() {
        const Screen& base = screens.front();
        AcGePoint3d towards;
        if (acedGetPoint(questions->direction, towards, &base.at) != RTNORM)
            return false;
        // Positive when the point lies to the left of the way out of the base. With the way out
        // along +x, a point towards +y gives a positive z and mirrors the column; one towards -y,
        // or straight ahead, doesn't.
        mirrored = (base.end - base.inward).crossProduct(towards - base.at).z > 0;
        return true;
    }

    QString faultOf(const Screen& screen, std::span<const Screen> before) const {
        if (std::ranges::count(before, screen.screen, &Screen::screen) > 0)
            return "同一塊屏風不能裝配兩次";
        // The column is made in the base's style, so the others must share it. Without a column
        // the styles may differ.
        if (type && !before.empty() && screen.style != before.front().style)
            return "裝配的屏風款式不同";
        return {};
    }

    // Each screen is compared with those before it, once more and before anything moves, for picks
    // that came through without being asked again.
    bool screensFit() const {
        for (size_t place = 0; place < screens.size(); ++place) {
            const QString fault = faultOf(screens[place], std::span(screens).first(place));
            if (!fault.isEmpty()) {
                acedAlert(fault);
                return false;
            }
        }
        return true;
    }

    bool assemble() {
        // Has to come before the first move: until then `moved` lacks the screen itself.
        shareOutFollowers();
        const Screen& base = screens.front();
        if (!type) {
            bring(screens[1], base.end, pointLeftOf(base.end, base.end - base.inward));
            return true;
        }
        const auto standing = standColumnAt(base, {base.style, chosenType(), mirrored, screens.size()});
        // Nothing has moved yet, so a failure here leaves the screens where they were.
        if (!standing)
            return false;
        column = standing->part->id;
        if (caller == Command)
            standing->fitTo(heights());
        // Sockets count from 1 and the first is the base's, so socket 2 takes screens[1], and with
        // four screens socket 4 takes screens[3].
        for (int k = 2; k <= std::ssize(screens); ++k) {
            AcGePoint3d point, towards;
            standing->part->GetAssePt(k, point, towards);
            bring(screens[k - 1], point, towards);
        }
        return true;
    }

    // A window easily takes in too much. What moved twice would end up nowhere near its screen, so a screen
    // of the join follows no other, and anything else follows the first that it was chosen for.
    void shareOutFollowers() {
        // Starts with the joined screens themselves, which keeps them out of each other's
        // followers.
        std::set<AcDbObjectId> taken;
        for (const Screen& screen : screens)
            taken.insert(screen.screen);
        for (Screen& screen : std::span(screens).subspan(1)) {
            // Its group goes with it, unless that is the base's as well.
            const AcDbObjectIdArray group = widenByGroups({screen.screen});
            // Otherwise the rest of the base's group would be pulled away from the base, which
            // stays.
            if (std::ranges::find(group, screens.front().screen) == group.end())
                screen.moved.insert(screen.moved.end(), group.begin(), group.end());
            // insert() fails for an id that is already taken, so this drops repeats within the
            // list as well as what an earlier screen claimed: an object chosen for screens 2 and 3
            // goes with 2.
            std::erase_if(screen.moved, [&](AcDbObjectId id) { return !taken.insert(id).second; });
            // The line above has just removed the screen, as it was taken from the start. Here it
            // is put back exactly once.
            screen.moved.push_back(screen.screen);
        }
    }

    FsClmType chosenType() const {
        // The chooser gets the placed screen before the base when two are joined, but the base
        // first when there are more.
        const size_t first = questions->joinsTwo() ? 1 : 0;
        FsClmType chosen = *type;
        const bool isChosen = caller == OtherProgram && columnTypeChooser &&
                              columnTypeChooser(questions->kind, screenAt(first), screenAt(1 - first),
                                                screenAt(2), screenAt(3), chosen);
        // The chooser may have written to `chosen` and still declined, so the requested type is
        // returned then.
        return isChosen ? chosen : *type;
    }

    // Tops measured from the base's feet, in socket order. With the base's feet at 100, a screen
    // of 1200 on feet of 150 counts as 1250.
    std::vector<double> heights() const {
        std::vector<double> all;
        for (const Screen& screen : screens)
            all.push_back(screen.height + higherThanBase(screen));
        return all;
    }

    // All stand on the base's floor, each on its own feet.
    double higherThanBase(const Screen& screen) const { return screen.feet - screens.front().feet; }

    void bring(const Screen& screen, const AcGePoint3d& point, const AcGePoint3d& towards) const {
        kiv_FsAssemble(screen.moved, screen.inward, screen.end,
                       point + AcGeVector3d::kZAxis * higherThanBase(screen), towards);
    }

    const std::optional<FsClmType> type;
    const std::optional<JoinQuestions> questions;
    const Caller caller;
};

void joinCommand(std::optional<FsClmType> type) {
    const CCadCommandStart start;
    UnitJoin(type, UnitJoin::Command).run();
}

// Where another program wants to find the outcome.
struct JoinOutputs {
    // The number of entries also tells which kind of join the entry point accepts: two for a pair
    // of screens, otherwise three or four screens.
    std::vector<AcDbObjectId*> screens; // the base first
    AcDbObjectId& column;
    AcGePoint3d &baseInward, &baseEnd;
    bool& mirrored;
};

bool joinForProgram(std::optional<FsClmType> type, const std::optional<PickedScreen>& base,
                    const JoinOutputs& out) {
    UnitJoin join(type, UnitJoin::OtherProgram);
    if (out.screens.size() == 2 ? !join.isOfTwo() : !join.isOfMore())
        return false;
    const TemporaryUcs world;
    const bool joined = join.run(base);
    // Filled even when the join failed, with the screens taken so far. Entries beyond that keep
    // their value, such as the fourth screen of a T.
    for (size_t place = 0; place < join.screens.size(); ++place)
        *out.screens[place] = join.screenAt(place);
    if (!join.screens.empty()) {
        out.baseInward = join.screens.front().inward;
        out.baseEnd = join.screens.front().end;
    }
    if (!join.column.isNull())
        out.column = join.column;
    // Written even when no direction was asked for; it is false then.
    out.mirrored = join.mirrored;
    return joined;
}

} // namespace

void cmd_LineFix_NoClm() { joinCommand({}); }
void cmd_Line_FixFs2() { joinCommand(FsClmType::Straight); }
void cmd_L_FixFs2() { joinCommand(FsClmType::L); }
void cmd_Lnot90_Fs2() { joinCommand(FsClmType::AngledL); }
void cmd_T_FixFs2() { joinCommand(FsClmType::T); }
void cmd_Cross_FixFs2() { joinCommand(FsClmType::Cross); }
void cmd_Star_FixFs2() { joinCommand(FsClmType::Star); }

bool kiv_FsFix_LineOrL(FsClmType type, AcDbObjectId base, const AcGePoint3d& basePick, AcDbObjectId& placed,
                       AcDbObjectId& column, AcGePoint3d& baseInward, AcGePoint3d& baseEnd, bool& mirrored,
                       bool noColumn) {
    // Without a column the type is dropped altogether, so even one that joins nothing is accepted.
    // `base` is a copy here, and what is written back to it doesn't reach the caller.
    return joinForProgram(noColumn ? std::nullopt : std::optional(type), {{base, basePick}},
                          {{&base, &placed}, column, baseInward, baseEnd, mirrored});
}

bool kiv_FsFix_LineOrL(FsClmType type, AcDbObjectId& placed, AcDbObjectId& base, AcDbObjectId& column,
                       AcGePoint3d& baseInward, AcGePoint3d& baseEnd, bool& mirrored, bool noColumn) {
    // The parameters name the placed screen first, but the outputs must start with the base.
    return joinForProgram(noColumn ? std::nullopt : std::optional(type), {},
                          {{&base, &placed}, column, baseInward, baseEnd, mirrored});
}

bool kiv_FsFix_TorCross(FsClmType type, AcDbObjectId base, const AcGePoint3d& basePick, AcDbObjectId& screen2,
                        AcDbObjectId& screen3, AcDbObjectId& screen4, AcDbObjectId& column,
                        AcGePoint3d& baseInward, AcGePoint3d& baseEnd, bool& mirrored) {
    return joinForProgram(type, {{base, basePick}},
                          {{&base, &screen2, &screen3, &screen4}, column, baseInward, baseEnd, mirrored});
}

bool kiv_FsFix_TorCross(FsClmType type, AcDbObjectId& base, AcDbObjectId& screen2, AcDbObjectId& screen3,
                        AcDbObjectId& screen4, AcDbObjectId& column, AcGePoint3d& baseInward,
                        AcGePoint3d& baseEnd, bool& mirrored) {
    // No base is passed on, so the user is asked for it, and the caller learns of it through
    // `base`.
    return joinForProgram(type, {},
                          {{&base, &screen2, &screen3, &screen4}, column, baseInward, baseEnd, mirrored});
}

// There is one chooser at a time: a new one replaces the last, and null brings back the requested
// types.
void kiv_cbrKestrelQelGetClmType(ColumnTypeChooser chooser) { columnTypeChooser = chooser; }
