#pragma once

// Handlers for the command table, each named after its command.

void TMarkCommand();
void DelTMarkCommand();
void HideTMarkCommand();
void ViewTMarkCommand();

void MakeCaveCommand();
void DelCaveCommand();
void MillCaveCommand();
void DelMillCaveCommand();
void CreateDecoLineCommand();
void ToEraseDecoLinesCommand();

void BdInterCommand();
void AngAdjustCommand();
void AngDisplayCommand();
void BdRotCommand();

void BoardNameCodeCommand();
