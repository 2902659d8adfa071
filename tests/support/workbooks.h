#pragma once

#include <QStringList>

// A part of an .xlsx file, which is an archive of XML files.
QByteArray partOfWorkbook(const QString& path, const QString& part = "xl/worksheets/sheet1.xml");

// Its rows, title included, with '|' between the cells and none at the end. A number is marked: "#12.5".
QStringList rowsOfWorkbook(const QString& path);

QString lastOpenedFile(); // what the desktop was last asked to open
