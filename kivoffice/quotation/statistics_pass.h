#pragma once

// Another drawing begins: what an unnamed one has written isn't its own.
void forgetUnnamedDrawing();
