#pragma once

#include <QAbstractScrollArea>

#include "platform/report/documento.h"

namespace torvic {

/// Shows prepared pages: one at a time, or several side by side. Only the pages in sight are painted.
class TVisorPaginas : public QAbstractScrollArea {
public:
    static constexpr int ZoomMaximo = 1000;

    explicit TVisorPaginas(QWidget* pai = nullptr);

    /// Starts on page 1.
    void Mostra(std::shared_ptr<const TDocumento> documento);

    int TotalPaginas() const;
    int Pagina() const { return pagina_; }
    /// A number outside the document goes to the nearest end.
    void VaiPara(int pagina);

    /// Per cent of the natural size.
    int Zoom() const { return zoom_; }
    /// Held between `ZoomMinimo` and `ZoomMaximo`.
    void DefineZoom(int zoom);

    bool Varias() const { return varias_; }
    /// Several pages side by side, or one whole page; either way zoomed to fit the window.
    void DefineVarias(bool varias);

    int ZoomMinimo = 10;
    /// Called after the page or the zoom changed.
    std::function<void()> AoMudar;

protected:
    void paintEvent(QPaintEvent* evento) override;
    void resizeEvent(QResizeEvent* evento) override;
    void wheelEvent(QWheelEvent* evento) override;

private:
    QSizeF TamanhoFolha() const;
    /// Columns and rows of the pages on show.
    QSize Grade() const;
    QSizeF TamanhoConteudo() const;
    void AjustaBarras();
    void Mudou();

    std::shared_ptr<const TDocumento> documento_;
    int pagina_ = 1;
    int zoom_ = 100;
    bool varias_ = false;
};

}  // namespace torvic
