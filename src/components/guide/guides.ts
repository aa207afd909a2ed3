import type { Component } from 'vue'
import {
  IconBook,
  IconChartPie,
  IconDots,
  IconFilter,
  IconHandFinger,
  IconHandMove,
  IconHistory,
  IconLayoutBottombar,
  IconMenu2,
  IconPin,
  IconSearch,
  IconShare3,
  IconSwipe,
} from '@tabler/icons-vue'

export interface GuideStep { icon: Component, title: string, text: string }
export interface Guide { storageKey: string, list: GuideStep[] }

const step = (icon: Component, title: string, text: string): GuideStep => ({ icon, title, text })
const guide = (suffix: string, ...list: GuideStep[]): Guide => ({ storageKey: `_AI_CUSTOMER_${suffix}`, list })

/** The guides that pages show on first use. */
export const guides = {
  customer: guide(
    'GUIDE',
    step(IconSwipe, '切换分组', '点击上方分组或左右滑动列表，查看不同分组的客户'),
    step(IconMenu2, '客户分组侧边栏', '点击左上角图标，管理常用分组和置顶入口'),
    step(IconFilter, '临时分组', '点击漏斗图标，按条件快速筛选客户'),
    step(IconHandFinger, '快捷操作', '长按客户卡片，可置顶、关注或标记无效'),
    step(IconChartPie, '画像分析', '在列表顶部继续下拉，查看当前分组的画像分析'),
    step(IconPin, '置顶入口', '常看的分组和客户，可以固定在列表顶部'),
    step(IconSearch, '搜索客户', '输入姓名或手机号，快速找到客户'),
  ),
  tempGroupTopGuide: guide('TEMP_GROUP_TOP_GUIDE', step(IconPin, '置顶临时分组', '将当前筛选条件保存为入口，下次一键查看')),
  portraitGuide: guide(
    'PORTRAIT_GUIDE',
    step(IconHandFinger, '查看背后的客户', '点击图表中的数据，查看对应的客户或数据看板'),
    step(IconShare3, '分享画像', '长按卡片，可分享、保存图片或下载明细'),
    step(IconDots, '编辑画像', '点击右上角图标，调整卡片顺序和展示内容'),
  ),
  customerDetailGuide: guide('CUSTOMER_DETAIL_GUIDE', step(IconLayoutBottombar, '自定义底部菜单', '点击“更多”，再点击“编辑”，拖动图标调整常用功能')),
  aiListGuide: guide('AI_LIST_GUIDE', step(IconHandFinger, '置顶智能体', '长按智能体，可添加为置顶入口')),
  tempGroupGuide: guide(
    'TEMP_GROUP_GUIDE',
    step(IconFilter, '设置筛选条件', '选好条件，即可筛选出想看的客户'),
    step(IconHistory, '最近筛选', '用过的条件会保留在这里，点击即可再次使用'),
  ),
  selectPopGuide: guide('SELECT_POP_GUIDE', step(IconHandMove, '批量选择', '长按选项后上下滑动，可连续选择多项')),
  aiLibraryGuide: guide('AI_LIBRARY_GUIDE', step(IconBook, '项目知识库', '上传的项目资料都在这里，找到后可直接预览')),
} satisfies Record<string, Guide>
