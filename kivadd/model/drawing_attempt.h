#pragma once

// Marks work that may fail halfway; keep() says that it succeeded.
struct DrawingAttempt {
    ~DrawingAttempt() {}
    void keep() {}
};
