#pragma once

#include "kivedit/export.h"

#include <QStringList>

#include <array>

// The column titles of the workbooks, which the user may change: "formtitle1.dat". The file is read each
// time.

enum class Form { Price, Procedure, MatList, CabPrice };
using FormTitles = std::array<QStringList, 4>; // by Form

QString GetFormTitleLine(Form form);                  // joined by commas
KIVEDIT_API QString kiv_ReadExcelFormTitle(int form); // the same; empty for a number that is no Form

QStringList GetDefaultFormTitles(Form form);
FormTitles ReadFormTitleFile(); // a form that the file doesn't give has its default titles
bool WriteFormTitleFile(const FormTitles& titles, const FormTitles& atStart);
