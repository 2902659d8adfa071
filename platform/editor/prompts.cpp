/*
 * Asks a person or a script for points, numbers, keywords, texts and entities and turns the
 * answers into values. The prompts for a value share askFor(), which fetches answers in a loop,
 * deals with keywords and empty answers itself and leaves the others to a function that takes the
 * value or gives the reason to ask again. What acedInitGet() sets holds for one prompt. Pointer
 * reading has its own loop in readPointer(); what it leaves in tracking lets a later pick or snap
 * find the entity that was told.
 */
#include "platform/editor/prompts.h"

#include "platform/editor/answers.h"
#include "platform/editor/output.h"
#include "platform/editor/picking.h"
#include "platform/editor/point_text.h"
#include "platform/editor/ucs.h"
#include "platform/plain_number.h"
#include "platform/text_encoding.h"

#include <utility>

// The caller gets the pointer itself by reference and can set it as well as read it; null means
// that nothing of the kind is in force.
template <class T> const T*& ForPoints<T>::now() {
    static const T* value = nullptr;
    return value;
}
// The body of now() stands only in this file, so a type used elsewhere has to be instantiated here
// or the program doesn't link.
template class ForPoints<Dragged>;
template class ForPoints<Sketch>;
template class ForPoints<std::function<AcGePoint3d(double number)>>;
template class ForPoints<Level>;

namespace {

struct InitGet {
    int flags = 0;
    QStringList keywords;
};
InitGet forNextPrompt;
// The keyword as acedInitGet() spells it, or a text that was typed in place of a pick.
QString lastInput;

// The pointer's last place that acedGrRead() or acedEntSel() told. When the command then asks what lies
// there, it finds what the user saw under the pointer, which isn't always the nearest entity, and may have
// no line near the place.
struct Tracking {
    bool pickFollows = false;       // a pick is told in two steps: the move to its place, then the pick
    AcGePoint3d point;              // as it was told
    AcGePoint3d snapped;            // what acedOsnap() made of it
    AcDbObjectId under;             // the entity under the pointer
    std::optional<AcGePoint3d> hit; // and where it was hit
    bool isSeen = false;            // by a person: with nothing under the pointer nothing is found
} tracking;

// The short form of a keyword is its capitals; more of it may be typed.
bool isKeyword(const QString& typed, const QString& keyword) {
    QString capitals;
    // How much of the longer form must be typed: all up to the last capital. For "eXit" that is 2,
    // so "X", "ex" and "exi" fit and "e" doesn't. Without capitals the whole word is needed.
    qsizetype least = keyword.size();
    for (qsizetype i = 0; i < keyword.size(); ++i) {
        if (keyword[i].isUpper()) {
            capitals += keyword[i];
            least = i + 1;
        }
    }
    return sameText(typed, capitals) ||
           (typed.size() >= least && keyword.startsWith(typed, Qt::CaseInsensitive));
}

const char kNeedsKeyword[] = "請輸入提示中的選項。";
const char kNeedsNumber[] = "請輸入數值。";
const char kNeedsInteger[] = "請輸入整數。";
const char kNeedsPoint[] = "請輸入點:x,y 或 x,y,z。";
const char kNeedsWay[] = "指針在基點上,看不出方向。";
const char kNeedsEntity[] = "請選取一個物體。";
const char kNothingThere[] = "沒有點到物體。";
const char kNeedsAnswer[] = "不能不回答。";
const char kNotZero[] = "不能是零。";
const char kNotNegative[] = "不能是負值。";

// Takes the value out of an answer, or says why it doesn't fit.
using Take = std::function<const char*(const InputAnswer&)>;

// Asks until an answer fits: null from take ends the prompt with RTNORM, a reason is passed to
// rejectAnswer() and the loop goes on.
PromptResult askFor(InputRequest request, const Take& take) {
    request.isPlace = request.kind == InputRequest::Point;
    request.dragged = request.isPlace ? Dragging::now() : nullptr;
    request.sketch = Sketching::now();
    request.isLevel = KeepingLevel::now();
    // Taken out before the first answer, so the rules are spent even when the prompt is cancelled.
    // A caller that needs the flags itself must copy them before it calls.
    const InitGet rules = std::exchange(forNextPrompt, {});
    // A new question ends the tie between an earlier pointer move and the pick that might have
    // followed.
    tracking = {};
    for (;;) {
        const InputAnswer answer = nextAnswer(request);
        const char* reason = nullptr;
        switch (answer.kind) {
        case InputAnswer::Escape:
            return RTCAN;
        case InputAnswer::Enter:
        case InputAnswer::RightButton:
        case InputAnswer::Key:
            // Enter, the right button and a key all count as an empty answer here.
            if (!(rules.flags & kNoEmpty))
                return RTNONE;
            reason = kNeedsAnswer;
            break;
        case InputAnswer::Text:
            // Keywords come before values, so a keyword that could also be read as a number wins.
            for (const QString& keyword : rules.keywords) {
                if (isKeyword(answer.text.trimmed(), keyword)) {
                    lastInput = keyword;
                    return RTKWORD;
                }
            }
            [[fallthrough]];
        default:
            // A mere move of the pointer answers nothing; continue leads back to the loop, past
            // the rejection below.
            if (answer.moveOnly)
                continue;
            reason = take(answer);
        }
        if (!reason)
            return RTNORM;
        rejectAnswer(QString::fromUtf8(reason));
    }
}

const char* checkSign(double value, int flags) {
    if ((flags & kNoZero) && value == 0)
        return kNotZero;
    return (flags & kNoNegative) && value < 0 ? kNotNegative : nullptr;
}

// "10,0" or, from the base point, "@10,0".
bool takePoint(const InputAnswer& answer, const AcGePoint3d* base, AcGePoint3d& point) {
    if (answer.kind == InputAnswer::Point) {
        point = answer.point;
        return true;
    }
    if (answer.kind != InputAnswer::Text)
        return false;
    const QString text = halfWidth(answer.text).trimmed();
    // From the base (5,5,0) "@10,0" means (15,5,0). Without a base the "@" stays in the text,
    // which then fails as a point.
    const bool isRelative = base && text.startsWith('@');
    AcGePoint3d typed;
    if (!pointFromText(isRelative ? text.mid(1) : text, typed))
        return false;
    point = isRelative ? *base + (typed - AcGePoint3d()) : typed;
    return true;
}

bool isMeasuring() { return Measuring::now() && *Measuring::now(); }

// The point that a plain number means.
bool takeMeasured(const QString& text, AcGePoint3d& point) {
    double number;
    const bool isMeasured = isMeasuring() && numberFromText(text, number);
    if (isMeasured)
        point = (*Measuring::now())(number);
    return isMeasured;
}

// Also, without a base point, "@10,0" from the point before, and a plain number: where it means nothing else,
// the distance from the base point towards the pointer, where there is one.
const char* takePointOrWay(const InputAnswer& answer, const AcGePoint3d* base, AcGePoint3d& point) {
    // lastPoint() is kept in world coordinates, while answers are in the current system.
    const AcGePoint3d from = base ? *base : worldToUcs(lastPoint());
    if (takePoint(answer, &from, point) || takeMeasured(answer.text, point))
        return nullptr;
    double distance;
    if (!base || !answer.hasPoint || !numberFromText(answer.text, distance))
        return kNeedsPoint;
    const AcGeVector3d way = answer.point - from;
    // With the base at (0,0,0), the pointer at (3,4,0) and 10 typed, the point is (6,8,0). It is
    // written even when there is no direction, so askForPoint() passes a variable of its own.
    point = from + way.normal() * distance;
    return way.isZeroLength() ? kNeedsWay : nullptr;
}

PromptResult askForPoint(const InputRequest& request, AcGePoint3d& point) {
    AcGePoint3d given;
    const PromptResult result = askFor(
        request, [&](const InputAnswer& answer) { return takePointOrWay(answer, request.base, given); });
    if (result != RTNORM)
        return result;
    point = given;
    // While isSentCommand() holds, the place that a later "@" starts from stays where it was.
    if (!isSentCommand())
        lastPoint() = ucsToWorld(given);
    return result;
}

// A number that is typed, in the given unit, or that two points show. The base is the first of them; without
// one both are asked for.
PromptResult askMeasure(const QString& prompt, const AcGePoint3d* base,
                        double (*between)(const AcGePoint3d&, const AcGePoint3d&), double unit, int flags,
                        double& measure) {
    // Filled only when there is no base and a point was given; a second question then follows from
    // there.
    std::optional<AcGePoint3d> first;
    const PromptResult result =
        askFor({InputRequest::Point, prompt, base}, [&](const InputAnswer& answer) -> const char* {
            double value;
            AcGePoint3d point;
            // With a Measuring in force a plain number stands for a point, so this has to come
            // before the number is taken as the measure itself.
            if (base && takeMeasured(answer.text, point)) {
                value = between(*base, point);
            } else if (answer.kind == InputAnswer::Text && numberFromText(answer.text, value)) {
                // For angles the unit is pi / 180, so 90 becomes about 1.5708. What two points
                // show is already in the right unit and isn't multiplied.
                value *= unit;
            } else if (!takePoint(answer, base, point)) {
                return kNeedsNumber;
            } else if (base) {
                value = between(*base, point);
            } else {
                first = point;
                return nullptr;
            }
            const char* reason = checkSign(value, flags);
            // A value that is turned down leaves the caller's variable as it was.
            measure = reason ? measure : value;
            return reason;
        });
    if (result != RTNORM || !first)
        return result;
    // askFor() has spent the rules by now, so the flags are set anew. The second question can't be
    // left empty, as half a measure is of no use.
    acedInitGet(flags | kNoEmpty);
    // Goes no deeper than this: with a base given, first stays empty in the inner call.
    return askMeasure("\n第二點:", &*first, between, unit, flags, measure);
}

// What lies at a point of the current coordinate system.
bool lookAt(const AcGePoint3d& point, PickedEntity& picked) {
    constexpr AcGeTol tolerance{1e-6, 1e-6};
    const bool isTracked = point.isEqualTo(tracking.point, tolerance);
    // The told place is replaced by the spot where the entity was hit, if that is known; a snapped
    // place is used as it is. Both are looked up only in the entity that was told.
    if (!tracking.under.isNull() && (isTracked || point.isEqualTo(tracking.snapped, tolerance)))
        return pickWithin(tracking.under, ucsToWorld(isTracked ? tracking.hit.value_or(point) : point),
                          picked);
    if (tracking.isSeen && isTracked)
        return false;
    return pickAt(ucsToWorld(point), picked);
}

// The entity of a pick, by name or by what lies at the point.
PromptResult askForEntity(const QString& prompt, AcDbObjectId& entity, AcGePoint3d& point) {
    bool isMiss = false;
    // Read before askFor() empties the rules.
    const bool hasKeywords = !forNextPrompt.keywords.isEmpty();
    const PromptResult result =
        askFor({InputRequest::Entity, prompt}, [&](const InputAnswer& answer) -> const char* {
            if (!answer.entities.empty()) {
                entity = answer.entities.front();
                // entity is already written here, so acedEntSel() passes a variable of its own and
                // copies it only on success.
                if (entity.isErased())
                    return kNeedsEntity;
                point = answer.hasPoint ? answer.point : worldToUcs(pointOn(entity));
                return nullptr;
            }
            if (takePoint(answer, nullptr, point)) {
                PickedEntity picked;
                isMiss = !lookAt(point, picked);
                // A person is asked again after a miss. Otherwise the prompt ends, and the last
                // line of this function turns the result into RTERROR.
                if (isMiss && isAnsweredByHand())
                    return kNothingThere;
                if (isMiss && answer.kind == InputAnswer::Text)
                    tell(QString("\n") + kNothingThere); // which ends many a command
                // The block reference as a whole, not the part inside it; acedNEntSelP() goes down
                // to the part.
                entity = picked.outermost();
                return nullptr;
            }
            // A person who has mistyped is asked again.
            if (answer.kind != InputAnswer::Text || hasKeywords || isAnsweredByHand())
                return kNeedsEntity;
            // Free text is accepted in place of a pick. As no entity comes with it, acedEntSel()
            // returns RTKWORD, and acedGetInput() gives the text.
            lastInput = answer.text;
            return nullptr;
        });
    return result == RTNORM && isMiss ? RTERROR : result;
}

} // namespace

void acedInitGet(int flags, const QString& keywords) {
    // Repeated blanks make no empty keywords: "Yes  No" gives two.
    forNextPrompt = {flags, keywords.split(QLatin1Char(' '), Qt::SkipEmptyParts)};
}

void forgetTracking() { tracking = {}; }

QString acedGetInput() { return lastInput; }

PromptResult acedGetPoint(const QString& prompt, AcGePoint3d& point, const AcGePoint3d* base) {
    return askForPoint({InputRequest::Point, prompt, base}, point);
}

PromptResult acedGetCorner(const QString& prompt, const AcGePoint3d& base, AcGePoint3d& point) {
    return askForPoint({InputRequest::Point, prompt, &base, true}, point);
}

PromptResult acedGetDist(const QString& prompt, double& distance, const AcGePoint3d* base) {
    // The flags are read as an argument, before askFor() clears them.
    return askMeasure(prompt, base, acutDistance, 1, forNextPrompt.flags, distance);
}

PromptResult acedGetAngle(const QString& prompt, double& radians, const AcGePoint3d* base) {
    constexpr double kDegree = std::numbers::pi / 180;
    // No flags are passed on, so zero and negative angles are accepted whatever acedInitGet()
    // said. Whether the first question may be left empty still follows its rules.
    return askMeasure(prompt, base, acutAngle, kDegree, 0, radians);
}

PromptResult acedGetReal(const QString& prompt, double& value) {
    const int flags = forNextPrompt.flags;
    return askFor({InputRequest::Text, prompt}, [&](const InputAnswer& answer) {
        double typed;
        if (!numberFromText(plainNumber(answer.text), typed))
            return kNeedsNumber;
        const char* reason = checkSign(typed, flags);
        value = reason ? value : typed;
        return reason;
    });
}

PromptResult acedGetInt(const QString& prompt, int& value, int most) {
    const int flags = forNextPrompt.flags;
    // Has to live until askFor() returns, since the reason given below points into it.
    const QByteArray tooMany = QStringLiteral("不能大于 %1。").arg(most).toUtf8();
    return askFor({InputRequest::Text, prompt}, [&](const InputAnswer& answer) {
        bool isInteger;
        const int typed = plainNumber(answer.text).toInt(&isInteger);
        const char* reason = isInteger ? checkSign(typed, flags) : kNeedsInteger;
        if (typed > most)
            reason = tooMany.constData();
        value = reason ? value : typed;
        return reason;
    });
}

PromptResult acedGetKword(const QString& prompt, QString& keyword) {
    const PromptResult result =
        askFor({InputRequest::Text, prompt}, [](const InputAnswer&) { return kNeedsKeyword; });
    // askFor() deals with keywords itself, so any answer that reaches the function above is a
    // wrong one and RTKWORD is the only success. Callers get it as RTNORM.
    if (result != RTKWORD)
        return result;
    keyword = lastInput;
    return RTNORM;
}

PromptResult acedGetString(const QString& prompt, QString& text, bool blanks) {
    // Cleared first, so that a cancelled or empty answer leaves no old text behind.
    text.clear();
    return askFor({InputRequest::Text, prompt}, [&](const InputAnswer& answer) -> const char* {
        if (answer.kind != InputAnswer::Text)
            return kNeedsAnswer;
        // Without blanks only the first word counts: " north wall " gives "north".
        text = blanks ? answer.text : answer.text.trimmed().section(QLatin1Char(' '), 0, 0);
        return nullptr;
    });
}

PromptResult acedEntSel(const QString& prompt, AcDbObjectId& entity, AcGePoint3d* point) {
    AcGePoint3d at;
    AcDbObjectId picked;
    const PromptResult result = askForEntity(prompt, picked, at);
    if (result != RTNORM)
        return result;
    if (picked.isNull())
        return RTKWORD;
    entity = picked;
    // Set after the prompt, since askFor() clears it. A later look at this place then stays with
    // the picked entity, even where another lies nearer.
    tracking = {.point = at, .snapped = at, .under = picked};
    if (point)
        *point = at;
    return RTNORM;
}

PromptResult acedNEntSelP(const QString& prompt, AcDbObjectId& entity, AcDbObjectIdArray& references,
                          AcGePoint3d* at) {
    PickedEntity picked;
    if (at) {
        // With a place given nobody is asked.
        if (!lookAt(*at, picked))
            return RTERROR;
    } else {
        AcDbObjectId outermost;
        AcGePoint3d point;
        const PromptResult result = acedEntSel(prompt, outermost, &point);
        if (result != RTNORM)
            return result;
        // An entity in which nothing can be measured still counts as picked, with no references
        // around it.
        if (!pickWithin(outermost, ucsToWorld(point), picked))
            picked.entity = outermost;
    }
    entity = picked.entity;
    references = picked.references;
    return RTNORM;
}

static bool readPointer(GrEvent& event, bool isPlace) {
    // The exchange clears the flag, so a pick is told once, and without waiting for another
    // answer.
    if (std::exchange(tracking.pickFollows, false)) {
        event = {GrEvent::Pick, tracking.point};
        return true;
    }
    for (;;) {
        const InputAnswer answer =
            nextAnswer({.kind = InputRequest::Track, .isPlace = isPlace, .isLevel = isPlace});
        AcGePoint3d point = answer.point;
        switch (answer.kind) {
        // Only an escape gives false; the other answers fill event or lead to another round.
        case InputAnswer::Escape:
            return false;
        case InputAnswer::Enter:
            event = {.type = GrEvent::Key, .key = kEnterKey};
            return true;
        case InputAnswer::Key:
            event = {.type = GrEvent::Key, .key = answer.key};
            return true;
        case InputAnswer::RightButton:
            event = {GrEvent::RightButton, point};
            return true;
        case InputAnswer::Text:
            if (isPlace && takeMeasured(answer.text, point))
                break;
            // A single character is a key press, so "5" is a key here unless a Measuring has taken
            // it above.
            if (answer.text.size() == 1) {
                event = {.type = GrEvent::Key, .key = answer.text.front().unicode()};
                return true;
            }
            if (!pointFromText(answer.text, point)) {
                rejectAnswer(QString::fromUtf8(isPlace && isMeasuring() ? kNeedsNumber : kNeedsPoint));
                continue;
            }
            break;
        case InputAnswer::Entities:
            if (answer.entities.empty())
                continue;
            // An entity given without a place gets one on its own lines.
            if (!answer.hasPoint)
                point = worldToUcs(pointOn(answer.entities.front()));
            break;
        case InputAnswer::Point:
            break;
        }
        const AcDbObjectId under = answer.entities.empty() ? AcDbObjectId() : answer.entities.front();
        // A click sets pickFollows, so the next call tells the pick; a mere move doesn't. snapped
        // equals the point until acedOsnap() changes it.
        tracking = {!answer.moveOnly, point, point, under, answer.onEntity, isAnsweredByHand()};
        event = {GrEvent::Move, point};
        return true;
    }
}

bool acedGrRead(GrEvent& event) { return readPointer(event, false); }

bool readPlace(GrEvent& event) { return readPointer(event, true); }

bool acedOsnap(const AcGePoint3d& point, const QString& mode, AcGePoint3d& snapped) {
    PickedEntity picked;
    if (!lookAt(point, picked))
        return false;
    const AcGePoint3d at = picked.point;
    AcGePoint3d found = at;
    // The mode may hold several words, as in "_mid,_end", and the middle wins when both are there.
    // With neither, the nearest point of the lines is the answer.
    if (mode.contains(QLatin1String("mid"), Qt::CaseInsensitive))
        found = picked.middle;
    else if (mode.contains(QLatin1String("end"), Qt::CaseInsensitive))
        found = at.distanceTo(picked.start) <= at.distanceTo(picked.end) ? picked.start : picked.end;
    snapped = worldToUcs(found);
    // Lets a later look at the snapped place find the same entity again. A snap to another one
    // leaves tracking alone.
    if (picked.outermost() == tracking.under)
        tracking.snapped = snapped;
    return true;
}
