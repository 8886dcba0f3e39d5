import { Component, type ReactNode } from 'react'

interface Props {
  account: string
  failure: ReactNode
  children: ReactNode
}

/** A screen that fails, as it may over settings that were edited by hand, costs neither the others nor another account. */
export class ScreenGuard extends Component<Props, { account: string; failed: boolean }> {
  override state = { account: this.props.account, failed: false }

  static getDerivedStateFromError = () => ({ failed: true })

  static getDerivedStateFromProps = ({ account }: Props, state: { account: string }) =>
    account === state.account ? null : { account, failed: false }

  override render(): ReactNode {
    return this.state.failed ? this.props.failure : this.props.children
  }
}
