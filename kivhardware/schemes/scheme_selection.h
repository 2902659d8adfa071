#pragma once

#include "kivhardware/model/joint_layout.h"

// Lets the user edit the stored schemes and, when `placing`, choose one for a joint of this length. False
// when he cancels, or when there is no file of schemes that can be read.
bool SelectDisposeScheme(bool placing, double length, JointLayout& layout);
