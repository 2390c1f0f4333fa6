#pragma once

#include <vector>

#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick {

/// A fixed number of copies of a view, so that screens create and destroy none while they are visible. Either
/// take all at once:
///
///     for (const Ref<Row>& row : rows.Take(players.size())) …
///
/// or one by one:
///
///     rows.Rewind();
///     for (…; rows.HasNext(); …) rows.Next()->Show(…);
///     rows.HideRest();
template <class T>
class ViewPool {
  public:
    /// The copies become siblings of the original. Throws ArgumentNullError if there is no original.
    ViewPool(const Ref<T>& original, int count) {
        if (!original) throw ArgumentNullError("a pool needs a view to copy");
        for (int i = 0; i < count; i++) {
            const Ref<T> view = Copy(original, original->GetTransform()->Parent());
            view->Hide();
            _views.push_back(view);
        }
        original->Hide();
    }
    virtual ~ViewPool() = default;

    int Capacity() const { return int(_views.size()); }

    /// Shows the first `count` copies and hides the others. Throws IndexOutOfRangeError if there are not
    /// enough.
    const std::vector<Ref<T>>& Take(int count) {
        if (count < 0 || count > Capacity()) {
            throw IndexOutOfRangeError(Format("cannot take {0} of {1} views", count, Capacity()));
        }
        _next = 0;
        _active.assign(_views.begin(), _views.begin() + count);
        for (const Ref<T>& view : _active) Show(view);
        for (int i = count; i < Capacity(); i++) Hide(_views[size_t(i)]);
        return _active;
    }
    void Clear() { Take(0); }
    /// Returns the copies that the last Take has shown.
    const std::vector<Ref<T>>& Active() const { return _active; }

    void Rewind() { _next = 0; }
    bool HasNext() const { return _next < Capacity(); }
    /// Shows the next copy and returns it. Throws IndexOutOfRangeError after the last one.
    Ref<T> Next() {
        if (!HasNext()) throw IndexOutOfRangeError(Format("no view at index {0} of {1}", _next, Capacity()));
        const Ref<T> view = _views[size_t(_next++)];
        Show(view);
        return view;
    }
    void HideRest() {
        for (int i = _next; i < Capacity(); i++) Hide(_views[size_t(i)]);
    }

  protected:
    virtual void Show(const Ref<T>& view) { view->Show(); }
    virtual void Hide(const Ref<T>& view) { view->Hide(); }

  private:
    std::vector<Ref<T>> _views;
    std::vector<Ref<T>> _active;
    int _next = 0;
};

}  // namespace Vornhelm::Tarnwick
