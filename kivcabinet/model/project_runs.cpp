#include "kivcabinet/model/project_runs.h"

#include <QRandomGenerator>

// Whole numbers that a double holds exactly, and that no size comes near to.
constexpr quint64 kFirstIdentity = 1ull << 52;

QString identityOf(const KitchenCabinet& run) {
    const double number = run.details.reserved.back();
    return number >= kFirstIdentity && number < 2 * kFirstIdentity ? QString::number(quint64(number), 16)
                                                                   : QString();
}

void giveIdentity(KitchenCabinet& run) {
    if (identityOf(run).isEmpty())
        run.details.reserved.back() =
            double(kFirstIdentity + QRandomGenerator::system()->generate64() % kFirstIdentity);
}

const KitchenCabinet& runAt(const KitchenCabinetSet& set, RunPlace place) {
    return *withRun(set, place, [](const KitchenCabinet& run) { return &run; });
}

QString runText(int kind, const QString& name) {
    return (kind == KitchenCabinet::Ground ? "<地柜>" : "<吊柜>") + name;
}

RunPlaces allRuns(const KitchenCabinetSet& set) {
    RunPlaces places;
    for (int i = 0; i < std::ssize(set.groundRuns); i++)
        places.push_back({KitchenCabinet::Ground, i});
    for (int i = 0; i < std::ssize(set.wallRuns); i++)
        places.push_back({KitchenCabinet::Wall, i});
    return places;
}

QStringList projectNames(const KitchenCabinetSet& set) {
    QStringList names;
    for (RunPlace place : allRuns(set))
        names << runAt(set, place).projectName;
    names.removeDuplicates();
    return names;
}

RunPlaces runsOfProject(const KitchenCabinetSet& set, const QString& project) {
    RunPlaces places = allRuns(set);
    std::erase_if(places, [&](RunPlace place) { return runAt(set, place).projectName != project; });
    return places;
}

void findWallCabinets(KitchenCabinetSet& set, const QString& project) {
    std::vector<CabinetCell> hanging;
    for (const WallKitchenCabinet& run : set.wallRuns)
        if (run.projectName == project)
            std::ranges::copy_if(run.cells, std::back_inserter(hanging), isBuilt);
    for (GroundKitchenCabinet& run : set.groundRuns)
        if (run.projectName == project)
            run.wallCabinets = hanging;
}

void removeRun(KitchenCabinetSet& set, RunPlace place) {
    if (place.kind == KitchenCabinet::Ground)
        set.groundRuns.erase(set.groundRuns.begin() + place.index);
    else
        set.wallRuns.erase(set.wallRuns.begin() + place.index);
}

void removeProject(KitchenCabinetSet& set, const QString& project) {
    const auto belongs = [&](const KitchenCabinet& run) { return run.projectName == project; };
    std::erase_if(set.groundRuns, belongs);
    std::erase_if(set.wallRuns, belongs);
}
