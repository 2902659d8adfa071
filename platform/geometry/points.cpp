/*
 * Prints points and vectors as coordinates in parentheses, such as (1.5, -2), through the PrintTo
 * overloads that GoogleTest finds by argument type.
 */
#include "platform/geometry/points.h"

#include <iomanip>
#include <ostream>

namespace {

void print(std::ostream* out, std::initializer_list<double> numbers) {
    // The parenthesis serves as the separator before the first number, so no comma leads.
    const char* separator = "(";
    for (double number : numbers) {
        *out << separator << std::setprecision(12) << number;
        separator = ", ";
    }
    *out << ")";
}

} // namespace

void PrintTo(const AcGePoint2d& p, std::ostream* out) { print(out, {p.x, p.y}); }
void PrintTo(const AcGePoint3d& p, std::ostream* out) { print(out, {p.x, p.y, p.z}); }
void PrintTo(const AcGeVector2d& v, std::ostream* out) { print(out, {v.x, v.y}); }
void PrintTo(const AcGeVector3d& v, std::ostream* out) { print(out, {v.x, v.y, v.z}); }
