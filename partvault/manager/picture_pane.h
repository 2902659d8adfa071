#pragma once

#include <QImage>
#include <QWidget>

// Shows a picture file in its middle. A photograph is shrunk where it doesn't fit; a diagram of lines (SVG)
// always fills the pane.
class CBmpStatic : public QWidget {
public:
    CBmpStatic();

    // False: the file holds something, but no picture that we can read. The pane is blank then, as for a file
    // that is missing or empty.
    bool showFile(const QString& path);
    const QString& file() const { return path; }

protected:
    void paintEvent(QPaintEvent*) override;

private:
    QImage fittedTo(QSize pixels) const;

    QString path;
    bool isDiagram = false;
    QImage picture, fitted;
};
