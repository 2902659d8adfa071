// Undo and redo. Every change is noted with the state before it, so that going back costs what was touched
// and not what the drawing holds.

#include "platform/drawing/drawing_data.h"

#include <algorithm>
#include <unordered_set>
#include <utility>

// The spatial index hears of each change, but the list for reportChanges() takes an object once;
// the flag stays set until that list is handed over or forgotten.
void DrawingData::report(ObjectSlot* slot) {
    nearby.touch(slot);
    if (!slot->reported) {
        slot->reported = true;
        changed.push_back(AcDbObjectId(slot));
    }
}

// Has to run before the object is changed, as it copies the present state. Within one part a
// single copy is enough; each bracket or save starts a new part, so that going back to that point
// finds a state of its own.
void DrawingData::note(ObjectSlot* slot) {
    report(slot);
    if (!slot->object->isKindOf(AcDbEntity::GetThisClass()))
        maybeRenamed.push_back(slot);
    if (slot->noted == part)
        return;
    slot->noted = part;
    std::unique_ptr<AcDbObject> former = slot->object->copy();
    // The copy takes the object's place in the slot when the change is undone, so it needs the
    // same id and owner.
    former->id = slot->object->id;
    former->owner = slot->object->owner;
    running.push_back({slot, std::move(former)});
}

// The object leaves the index before its flag is turned off and enters it after the flag is turned
// on, so index() meets it living both times.
void DrawingData::show(ObjectSlot* slot, bool on) {
    if (!on)
        index(slot, false);
    slot->erased = !on;
    setHighlight(slot, false);
    if (on)
        index(slot, true);
    report(slot);
}

// A change without a former state stands for a flip of the erased flag; "made" tells the making of
// an object from an erasure or a return.
void DrawingData::toggle(ObjectSlot* slot, bool made) {
    show(slot, slot->erased);
    running.push_back({slot, nullptr, made});
}

// Applying a change twice restores what was there: the swap leaves the replaced state in the
// change. One step therefore serves undo and redo without further copies.
void DrawingData::apply(Change& change) {
    if (!change.other) {
        show(change.slot, change.slot->erased);
        return;
    }
    bool living = !change.slot->erased;
    if (living)
        index(change.slot, false);
    std::swap(change.slot->object, change.other);
    if (living)
        index(change.slot, true);
    report(change.slot);
}

// With states A, B, C the notes hold A and B. Backwards, the slot goes from C to B to A; forwards
// it would end at B.
void DrawingData::applyBackwards(UndoStep& step, size_t from) {
    for (size_t i = step.size(); i > from; --i)
        apply(step[i - 1]);
    // Marks from before no longer match the states in the slots, so the next change must be noted
    // anew.
    ++part;
}

// Frees objects that no undo or redo can bring back once these changes are dropped.
void DrawingData::dropUnreachable(UndoStep& step, size_t from) {
    for (size_t i = from; i < step.size(); ++i) {
        if (step[i].made && step[i].slot->erased)
            step[i].slot->object.reset();
    }
    step.erase(step.begin() + from, step.end());
}

// Ends the innermost bracket and keeps its start as one piece that undo can take back; pieces
// inside it merge into it. With closed 2 and 5, a bracket from 4 leaves 2 and 4. A bracket without
// changes adds no piece.
void DrawingData::close(std::vector<size_t>& brackets) {
    size_t start = brackets.back();
    brackets.pop_back();
    std::erase_if(closed, [&](size_t other) { return other >= start; });
    if (running.size() > start)
        closed.push_back(start);
}

// Compares the noted state with the present one. Members are compared without the erased ones, and
// a flip of the erased flag never counts as unchanged.
static bool isUnchangedGroup(const Change& change) {
    if (!change.other || !change.other->isKindOf(AcDbGroup::GetThisClass()))
        return false;
    const auto& a = static_cast<const AcDbGroup&>(*change.other);
    const auto& b = static_cast<const AcDbGroup&>(*change.slot->object);
    return a.name == b.name && a.description == b.description && a.selectable == b.selectable &&
           a.entities() == b.entities() && a.allXData() == b.allXData();
}

// Turns the running changes into one step that undo can take back, after removing what leaves no
// trace. Without any left, no step is made.
void DrawingData::closeStep() {
    ++part;
    closed.clear();
    // Helpers that a command made and erased again leave no trace, and neither do groups that were switched
    // off and on again: a step of nothing else doesn't count.
    std::unordered_set<ObjectSlot*> passing;
    for (const Change& change : running) {
        if (change.made && change.slot->isGone())
            passing.insert(change.slot);
    }
    std::unordered_set<ObjectSlot*> seen; // the first note of an object holds its state before the step
    bool onlyUnchanged = std::all_of(running.begin(), running.end(), [&](const Change& change) {
        if (passing.count(change.slot))
            return true;
        // Running changes stand from oldest to newest, so the first note of an object is compared
        // and later ones are passed over.
        return change.other && (!seen.insert(change.slot).second || isUnchangedGroup(change));
    });
    const auto leavesNoTrace = [&](const Change& change) {
        // Notes of unchanged groups go only if the whole step consists of such things; beside a
        // real change they stay.
        return onlyUnchanged || passing.count(change.slot);
    };
    if (saved && saved->step == stepsDone()) { // a command saved: before, after or between its changes
        // The saved place counts running changes, so it must be settled before any are removed.
        // Saved after 3 of 5 changes, it moves to the step's end if the last 2 leave no trace, and
        // to its start if the first 3 don't. If both sides leave traces, no undo or redo stops at
        // the saved state and the mark is dropped.
        const auto middle = running.begin() + saved->change;
        const bool before = std::all_of(running.begin(), middle, leavesNoTrace);
        if (!before && !std::all_of(middle, running.end(), leavesNoTrace))
            saved.reset();
        else
            saved = {stepsDone() + !before, 0};
    }
    std::erase_if(running, leavesNoTrace);
    for (ObjectSlot* slot : passing) {
        if (!slot->erased)
            show(slot, false); // it went with its block
    }
    // Freed after all have been hidden, since show() works on objects that still exist.
    for (ObjectSlot* slot : passing)
        slot->object.reset();
    // Leaving here keeps the steps for redo: a command that changed nothing doesn't cost them.
    if (running.empty())
        return;
    if (!undone.empty() && saved && saved->step > stepsDone())
        saved.reset(); // no redo leads there any more
    // A new step starts from another state than the undone ones did, so they can't be redone.
    for (UndoStep& step : undone)
        dropUnreachable(step, 0);
    undone.clear();
    changesDone += running.size();
    done.push_back(std::move(running));
    running.clear();
    forgetOldest();
}

// Each time a board is built anew its former solid stays here, some 60 kB of 14 changes, and a designer does
// that thousands of times a day. The last step always stays.
void DrawingData::forgetOldest() {
    constexpr size_t mostChanges = 100000;
    // At 14 changes a step, the latest 7142 steps stay, which hold 99988 changes.
    while (done.size() > 1 && changesDone > mostChanges) {
        for (const Change& change : done.front()) {
            if (!change.other && !change.made)
                free(change.slot); // only this step could have brought it back
        }
        changesDone -= done.front().size();
        done.pop_front();
        ++stepsForgotten;
    }
}

// An erased object, with all that a block holds.
void DrawingData::free(ObjectSlot* slot) {
    // The list is emptied before going down into it, and members are flagged as erased so that
    // none counts as living without its object.
    for (const auto& [order, member] : std::exchange(slot->members, {})) {
        member->erased = true;
        free(member);
    }
    slot->object.reset();
}

// Takes back the last closed piece inside the innermost open group or attempt. With closed 2 and 6
// and a group open from 4, the piece from 6 goes; a second call finds 2, before the limit, and
// returns false.
bool DrawingData::takeBackClosed() {
    size_t limit = std::max(attemptStart, openGroups.empty() ? 0 : openGroups.back());
    if (closed.empty() || closed.back() < limit)
        return false;
    takeBackFrom(closed.back());
    return true;
}

// Reverts the running changes from this place on and drops them, so there is no redo for them.
void DrawingData::takeBackFrom(size_t start) {
    applyBackwards(running, start);
    dropUnreachable(running, start);
    // A save exactly at the start still matches the drawing; one made later doesn't.
    if (saved && saved->step == stepsDone() && saved->change > start)
        saved.reset();
    std::erase_if(closed, [&](size_t other) { return other >= start; });
    for (std::vector<size_t>* brackets : {&openSteps, &openGroups}) {
        // The list is shorter now, so brackets opened later must begin at its new end: with start
        // 4, one from 7 moves to 4.
        for (size_t& begin : *brackets)
            begin = std::min(begin, start);
    }
}

void DrawingData::forgetHistory() {
    done.clear();
    changesDone = 0;
    undone.clear();
    running.clear();
    closed.clear();
    // The flags must go with the list, or later changes to these objects would not be reported.
    for (AcDbObjectId id : changed)
        id.slot->reported = false;
    changed.clear();
    markSaved();
}

void DrawingData::markSaved() {
    saved = {stepsDone(), running.size()};
    // An object noted before the save gets a new note when it changes again; otherwise that change
    // would not show behind the saved place.
    ++part;
}

void AcDbDatabase::beginUndoStep(const QString& name) {
    if (d->openSteps.empty()) {
        // Loose changes made before the command become a step of their own. Inside an open group
        // the command joins the group's step instead.
        if (d->openGroups.empty())
            d->closeStep();
        d->running.name = name;
        d->groupsAround = d->openGroups.size();
    }
    d->openSteps.push_back(d->running.size());
    ++d->part;
}

void AcDbDatabase::endUndoStep() {
    if (d->openSteps.empty())
        return;
    if (d->openSteps.size() == 1) {
        // Groups that the command left open end with it; those already open around it stay.
        while (d->openGroups.size() > d->groupsAround)
            d->close(d->openGroups);
    }
    d->close(d->openSteps);
    if (!d->openSteps.empty())
        return;
    if (d->openGroups.empty())
        d->closeStep();
    reportChanges();
}

void AcDbDatabase::beginUndoGroup() {
    if (d->openSteps.empty() && d->openGroups.empty())
        d->closeStep();
    d->openGroups.push_back(d->running.size());
    ++d->part;
}

void AcDbDatabase::endUndoGroup() {
    if (d->openGroups.empty())
        return;
    d->close(d->openGroups);
    // A group from outside may end within the command, so the count must not exceed what is still
    // open.
    d->groupsAround = std::min(d->groupsAround, d->openGroups.size());
    if (d->openSteps.empty() && d->openGroups.empty()) {
        d->closeStep();
        reportChanges();
    }
}

bool AcDbDatabase::undo() {
    // Within a command or group only closed pieces can be taken back, and no finished step is
    // touched.
    if (!d->openSteps.empty() || !d->openGroups.empty())
        return d->takeBackClosed();
    d->closeStep();
    if (d->done.empty())
        return false;
    d->changesDone -= d->done.back().size();
    d->undone.push_back(std::move(d->done.back()));
    d->done.pop_back();
    d->applyBackwards(d->undone.back(), 0);
    reportChanges();
    return true;
}

bool AcDbDatabase::redo() {
    if (!d->openSteps.empty() || !d->openGroups.empty())
        return false;
    // Loose changes become a step first, which empties the redo list, so there is nothing to redo
    // after them.
    d->closeStep();
    if (d->undone.empty())
        return false;
    d->changesDone += d->undone.back().size();
    d->done.push_back(std::move(d->undone.back()));
    d->undone.pop_back();
    for (Change& change : d->done.back())
        d->apply(change);
    ++d->part;
    reportChanges();
    return true;
}

QString AcDbDatabase::undoName() const { return d->done.empty() ? QString() : d->done.back().name; }
QString AcDbDatabase::redoName() const { return d->undone.empty() ? QString() : d->undone.back().name; }

void AcDbDatabase::reportChanges() {
    // List and flags are cleared before the callback runs, so that changes it makes are gathered
    // for the next report.
    AcDbObjectIdArray changed = std::move(d->changed);
    d->changed.clear();
    for (AcDbObjectId id : changed)
        id.slot->reported = false;
    const bool highlightChanged = std::exchange(d->highlightChanged, false);
    if (onChanged && (highlightChanged || !changed.empty()))
        onChanged(changed);
}

DrawingAttempt::DrawingAttempt() : drawing(AcDbDatabase::working()) {
    drawing.beginUndoStep();
    // Read after beginUndoStep(), which may close a step and empty the running changes. The
    // exchange remembers the limit of an attempt around this one, and the destructor puts it back.
    start = drawing.d->running.size();
    startAround = std::exchange(drawing.d->attemptStart, start);
}

DrawingAttempt::~DrawingAttempt() {
    if (!kept) {
        drawing.d->takeBackFrom(start);
        pickStyle = formerPickStyle; // what made a group has switched it on
    }
    drawing.d->attemptStart = startAround;
    // Inside a command it is no group that "U" could take back alone.
    if (drawing.d->openSteps.size() > 1)
        drawing.d->openSteps.pop_back();
    else
        drawing.endUndoStep();
}
