#pragma once

#include <QString>

// A number as people type it, in the form that files hold: "１,２００ mm" is "1200". What would lose digits
// stays as it is: nothing takes "13,5" for a whole number.
QString plainNumber(const QString& typed);

// That of a price as people write it: "1,250 元". What may mean another one, as "12,50", "1250-1300" or
// "3萬", counts as none.
double numberIn(const QString& text);
