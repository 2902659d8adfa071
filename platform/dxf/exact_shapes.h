#pragma once

// The exact shapes in a drawing file: the modeller's binary form, packed, in hexadecimal digits.

#include <QByteArray>

class TopoDS_Shape;

QByteArray packShape(const TopoDS_Shape& shape); // empty when it fails
bool unpackShape(const QByteArray& digits, TopoDS_Shape& shape);
