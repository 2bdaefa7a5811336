// Long lists: however many rows there are, only those in view exist, and they are used again while the list scrolls.
//
//   struct MailRow : UIListItem<Mail> {
//     using UIListItem::UIListItem;
//     void OnBindData(const Mail& mail) override { title->SetText(mail.title); }
//     Ref<Label> title = GetItem<Label>("Title");
//   };
//   UIList<MailRow, Mail> mails{GetItem("List"), "Viewport/Content/Row"};  // the row in the layout is the pattern of all
//   mails.SetDatas(inbox);
//   mails.Update();  // in the window's Tick
#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/ui/scroll_view.h"
#include "game/framework/nodes/ui_node_wrapper.h"

namespace Vantrel {

// Where the rows lie, and which of them have to exist. The content's LineGroup or GridGroup says it; that one no longer runs then.
// Across the list a row lies as its pattern does.
class UIListPlaces {
 public:
  const Ref<ScrollView>& View() const { return view_; }
  float CellSize() const { return cell_; }  // along the list
  float Spacing() const { return spacing_; }
  void ScrollTo(int index);       // its row to the beginning of the view, as far as the ends allow
  void ScrollTo(float position);  // units from the beginning

 protected:
  struct Range {
    int first, last;
    bool Has(int index) const { return first <= index && index <= last; }
  };
  UIListPlaces(const Ref<Node>& scrollView, std::string_view itemPath);
  void SetCount(int count);
  Range InView(int more) const;  // and so many rows beyond each end
  Ref<Node> MakeRow() const;
  void Place(Node& row, int index) const;  // on its way there while the rows close a gap
  static void ShrinkAway(const Ref<Node>& row);
  void CloseGap(int index);  // a row has gone from there
  bool ClosesGap();          // also once after it is closed
  float DistancePercent(int index) const;  // 1 where the view begins, half as much a view's width away

 private:
  float Scrolled() const;  // how far the beginning lies outside
  float Start(int index) const { return before_ + static_cast<float>(index / columns_) * (cell_ + spacing_); }
  Ref<ScrollView> view_;
  Ref<Node> pattern_;  // empty: the layout isn't one of a list, and nothing will ever show
  bool vertical_ = true;
  int columns_ = 1, count_ = 0;
  float cell_ = 1, spacing_ = 0, before_ = 0, after_ = 0;
  float column_ = 0, firstColumn_ = 0;  // of a grid: their distance, and where they begin
  int gap_ = -1;                        // -1: none
  double gapSince_ = 0;
};

template <class D>
class UIListItem : public UINodeWrapper {
 public:
  using UINodeWrapper::UINodeWrapper;
  virtual void OnBindData(const D& data) = 0;
  virtual void OnSelected(bool) {}
  virtual void OnDispose() {}  // it leaves the list, or will show something else
  virtual void OnDistancePercentFromViewCenter(float) {}
  int Index() const { return index_; }  // of what it shows; -1: nothing

 private:
  template <class, class>
  friend class UIList;
  int index_ = -1, last_ = -1;  // last_: also when it shows nothing any more
};

template <class T, class D>
class UIList : public UIListPlaces {
 public:
  using Make = std::function<std::unique_ptr<T>(Ref<Node>)>;  // for rows that have to know more than their node
  UIList(
      const Ref<Node>& scrollView, std::string_view itemPath,
      Make make = [](Ref<Node> row) { return std::make_unique<T>(std::move(row)); })
      : UIListPlaces(scrollView, itemPath), make_(std::move(make)) {}
  UIList(const UIList&) = delete;
  UIList& operator=(const UIList&) = delete;
  ~UIList() {
    for (const std::unique_ptr<T>& item : items_) {
      Free(*item);
      if (item->node()) item->node()->Destroy();
    }
  }

  bool keepsRows = false;  // a row keeps its item once it was in view: for some ten of them whose texts take long to lay out

  void SetDatas(std::vector<D> datas) {
    datas_ = std::move(datas);
    for (const std::unique_ptr<T>& item : items_) Free(*item);
    SetCount(static_cast<int>(datas_.size()));
    Update();
  }
  void AddDataRange(const std::vector<D>& more) {
    datas_.insert(datas_.end(), more.begin(), more.end());
    SetCount(static_cast<int>(datas_.size()));
    Update();
  }
  void ClearDatas() { SetDatas({}); }
  void Remove(int index) {  // it shrinks, and those behind it move up
    datas_.erase(datas_.begin() + index);
    for (std::size_t i = items_.size(); i-- > 0;) {
      T& item = *items_[i];
      if (item.index_ > index) --item.index_;
      else if (item.index_ == index) {
        Free(item);
        ShrinkAway(item.node());
        items_.erase(items_.begin() + static_cast<std::ptrdiff_t>(i));
      }
    }
    SetCount(static_cast<int>(datas_.size()));
    CloseGap(index);
    Update();
  }
  const std::vector<D>& Datas() const { return datas_; }
  void ApplyData() {
    for (const std::unique_ptr<T>& item : items_)
      if (item->index_ >= 0) item->OnBindData(datas_[static_cast<std::size_t>(item->index_)]);
  }

  void Update() {
    Range shown = InView(1), kept = InView(2);  // a small move back and forth changes nothing
    for (const std::unique_ptr<T>& item : items_)
      if (!kept.Has(item->index_)) Free(*item);
    for (int i = shown.first; i <= shown.last; ++i)
      if (!ItemOf(i)) Show(i);
    const bool closesGap = ClosesGap();
    for (const std::unique_ptr<T>& item : items_) {
      if (closesGap && item->index_ >= 0) Place(*item->node(), item->index_);
      item->SetActive(item->index_ >= 0);
      if (item->index_ >= 0) item->OnDistancePercentFromViewCenter(DistancePercent(item->index_));
    }
  }

  void Select(int index) {  // -1: none
    if (T* item = ItemOf(selected_)) item->OnSelected(false);
    selected_ = index;
    if (T* item = ItemOf(selected_)) item->OnSelected(true);
  }
  const D* GetSelectedData() const {  // nullptr: none
    auto index = static_cast<std::size_t>(selected_);
    return index < datas_.size() ? &datas_[index] : nullptr;
  }
  T* ItemOf(int index) const {  // nullptr: it is out of view
    if (index >= 0)
      for (const std::unique_ptr<T>& item : items_)
        if (item->index_ == index) return item.get();
    return nullptr;
  }

 private:
  static void Free(T& item) {
    if (std::exchange(item.index_, -1) >= 0) item.OnDispose();
  }
  T& FreeItem(int index) {
    for (const std::unique_ptr<T>& item : items_)
      if (item->index_ < 0 && (!keepsRows || item->last_ == index)) return *item;
    return *items_.emplace_back(make_(MakeRow()));
  }
  void Show(int index) {
    T& item = FreeItem(index);
    item.index_ = item.last_ = index;
    Place(*item.node(), index);
    item.OnSelected(index == selected_);
    item.OnBindData(datas_[static_cast<std::size_t>(index)]);
  }

  Make make_;
  std::vector<D> datas_;
  std::vector<std::unique_ptr<T>> items_;
  int selected_ = -1;
};

}  // namespace Vantrel
