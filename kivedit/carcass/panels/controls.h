#pragma once

// The controls that have the same number in all dialogs of this folder.
namespace PanelControl {
enum { kPicture = 1162, kLength = 1011, kWidth = 1003, kThickness = 1004, kFront = 1017, kBack = 1018 };
}
