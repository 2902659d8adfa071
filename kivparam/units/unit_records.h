#pragma once

// What a unit carries beside its boards: rules that place fittings, and assembly records. Both come in cases,
// of which the first whose conditions hold applies. Outside components make them; no dialog of ours does.

#include "kivadd/shell/hw_label.h"
#include "kivparam/units/parameters.h"

#include <QStringList>

// An assembly record. Its fields have a meaning only to the component that made it.
struct tagParamUnitAsse {
    QString text1, text2, text3;
    double real = 0;
    int number1 = 0;
    QString text4, text5;
    int number2 = 0;

    bool operator==(const tagParamUnitAsse&) const = default;
};

struct tagAsseByDim {
    QString name;
    std::vector<tagDimZone> conditions;
    std::vector<tagParamUnitAsse> records;
};

struct tagDistRule {
    std::vector<tagDimZone> conditions;
    QString spacing; // an expression; "FixL" is the length of the edge
};

// One fitting in a row along an edge.
struct tagParamUnitHw {
    enum class HWTYPE : int { BiasConnector = 0, Dowel = 1, Hinge = 2, ShelfDowel = 3, DrawerSlide = 6 };

    HWTYPE kind = HWTYPE::BiasConnector;
    tagHwLabel label;
    double spacing = 0; // from the fitting before, or from where the edge begins
    // With a key the spacing is that of the first rule that holds; without rules, a share of what the other
    // fittings leave of the edge.
    QString positionKey;
    std::vector<tagDistRule> rules;
    // A dowel: its offset, unless the row has a connector. A shelf pin: spare holes above, below, their
    // pitch.
    QStringList extras;
};

struct tagDimHw {
    QString name;
    std::vector<tagDimZone> conditions;
    std::vector<tagParamUnitHw> fittings;
};

// A hardware scheme: the fittings between two boards, along an edge of the first.
struct ParamUnitHwFix {
    QString name;
    std::vector<int> boards; // serials
    int startVertex = 0;     // corners of the first board's outline, counted from 0
    int endVertex = 0;
    bool fromEnd = false; // spacings are measured from the end of the edge
    int side = 0;         // of connectors and dowels: 0 is face 6, any other face 5
    std::vector<tagDimHw> cases;
};
