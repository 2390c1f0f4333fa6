#pragma once

#include "engine/canvas/Button.h"
#include "tarnwick/ui/PageSource.h"
#include "tarnwick/ui/ScrollView.h"

namespace Vornhelm::Tarnwick::UI {

/// A list that is loaded page by page while the player scrolls. Call SetSource once, then Reload whenever the
/// screen opens or the data has changed.
template <class TV, class TM>
class PagingScrollView : public ScrollView<TV, TM> {
    using Base = ScrollView<TV, TM>;
    REFLECTED_TEMPLATE(PagingScrollView, Base, _progressIndicator, _errorView, _retryButton)

  public:
    virtual void SetSource(const Ref<PageSource<TM>>& source, int pageSize) {
        _source = source;
        _pageSize = pageSize;
        Initialize();
    }

    /// Empties the list and loads the first page.
    virtual void Reload() {
        _page = 0;
        _isEndReached = false;
        StopLoading();
        SetInFront(_errorView, false);
        SetInFront(_progressIndicator, false);
        this->SetItems({});
        LoadNextPage();
    }

    /// Ignores the page that is being loaded: it belongs to an old list, or its screen has closed.
    void StopLoading() {
        _request++;
        _isLoading = false;
    }

    /// Whether the list loads anything. A search without a text, for example, does not.
    bool LoadingEnabled() const { return _loadingEnabled; }
    void SetLoadingEnabled(bool enabled) { _loadingEnabled = enabled; }

  protected:
    const Ref<PageSource<TM>>& Source() const { return _source; }

    void Initialize() override {
        const bool isFirst = !this->IsInitialized();
        Base::Initialize();
        SetInFront(_progressIndicator, false);
        if (isFirst) _retryButton->Clicked().Add(Action<>(this, [this] { LoadNextPage(); }));
    }

    void ShiftRows(int delta) override {
        Base::ShiftRows(delta);
        if (!_isLoading && !_hasFailed && this->IsAtEnd()) LoadNextPage();
    }

  private:
    void LoadNextPage() {
        if (!_loadingEnabled || _isEndReached) return;
        SetInFront(_errorView, false);
        this->EmptyView()->GetObject()->SetActive(false);
        SetInFront(_progressIndicator, true);
        _isLoading = true;
        _hasFailed = false;
        const int request = ++_request;
        _source->GetPage(_page, _pageSize,
                         Action<const std::vector<TM>&>(this,
                                                        [this, request](const std::vector<TM>& items) {
                                                            if (request == _request) OnPageLoaded(items);
                                                        }),
                         Action<std::exception_ptr>(this, [this, request](const std::exception_ptr& error) {
                             if (request == _request) OnPageFailed(error);
                         }));
    }

    void OnPageLoaded(const std::vector<TM>& items) {
        _isLoading = false;
        SetInFront(_progressIndicator, false);
        this->ReplaceRange(items, _page * _pageSize, _pageSize);
        if (int(items.size()) == _pageSize) {
            _page++;
            if (this->IsAtEnd()) LoadNextPage();  // in a tall area, there may be nothing to scroll
        } else {
            _isEndReached = true;
        }
    }

    void OnPageFailed(const std::exception_ptr& error) {
        _isLoading = false;
        _hasFailed = true;
        SetInFront(_progressIndicator, false);
        if (!Task<>::FromError(error).IsCancelled()) SetInFront(_errorView, true);
    }

    /// Shows an object in front of its siblings, or hides it behind them.
    static void SetInFront(const Ref<SceneObject>& object, bool isInFront) {
        if (isInFront) {
            object->GetTransform()->SetAsLastSibling();
        } else {
            object->GetTransform()->SetAsFirstSibling();
        }
        object->SetActive(isInFront);
    }

    Ref<SceneObject> _progressIndicator;
    Ref<SceneObject> _errorView;
    Ref<Button> _retryButton;

    Ref<PageSource<TM>> _source;
    int _page = 0;  // the next one to load
    int _pageSize = 0;
    int _request = 0;  // the latest one's number
    bool _isLoading = false;
    bool _isEndReached = false;
    bool _hasFailed = false;
    bool _loadingEnabled = true;
};

}  // namespace Vornhelm::Tarnwick::UI
