/*
 * Turns one page of a PDF, or a picture file, into a bitmap scaled to the room given. Both ways
 * meet in a QImage, and whatever fails on the way ends as an empty picture, not as an error.
 */
#include "host/services/panehost/documentpage.h"

#include <QFileInfo>
#include <QImage>
#include <QProcess>

#include "host/documents/pageoutput/bitmaps.h"
#include "host/documents/pageoutput/qtapplication.h"
#include "host/ground/baseruntime/files.h"

namespace {

// The path is absolute, so that no file's name can be taken for an option.
QImage ReadPdfPage(const QString& file, int32_t page, int32_t longerSide) {
    constexpr int kMillisecondsAtMost = 10'000;
    const QString number = QString::number(page);
    QProcess renderer;
    // First and last page are the same, so just one is drawn. Without a name for the output,
    // pdftoppm writes the image to standard output, where it is read below.
    renderer.start("pdftoppm", {"-f", number, "-l", number, "-scale-to", QString::number(longerSide), file});
    renderer.waitForFinished(kMillisecondsAtMost);
    return QImage::fromData(renderer.readAllStandardOutput());
}

}  // namespace

HostBitmap DrawDocumentPage(const std::string& path, bool isPdf, int32_t page, int32_t width,
                            int32_t height) {
    NeedQtApplication();
    const std::string plain = PlainPath(path.substr(0, isPdf ? path.rfind("#view=") : path.npos).c_str());
    const QFileInfo file(QString::fromStdString(plain));
    HostBitmap picture;
    // A picture file has only page 1.
    if (!file.isFile() || (!isPdf && page != 1)) return picture;
    const QImage image = isPdf ? ReadPdfPage(file.absoluteFilePath(), page, std::max(width, height))
                               : QImage(file.absoluteFilePath());
    // The proportions are kept: 600 by 800 in a room of 300 by 300 becomes 225 by 300.
    if (!image.isNull())
        TakeImage(image.scaled(width, height, Qt::KeepAspectRatio, Qt::SmoothTransformation), picture);
    return picture;
}
