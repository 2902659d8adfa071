#pragma once

#include <QString>

// A number as people type it, in the form that files hold: "１,２００ mm" is "1200". What would lose digits
// stays as it is: nothing takes "13,5" for a whole number.
QString plainNumber(const QString& typed);
